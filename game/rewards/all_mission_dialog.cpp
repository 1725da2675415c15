#include "game/rewards/all_mission_dialog.h"

#include "game/ui/dialog/dialog_manager.h"
#include "game/ui/object_util.h"

AllMissionDialog* AllMissionDialog::CreateOneButton(std::string title, std::vector<RewardNote> notes,
                                                    Messages messages, bool isBoxFull) {
    auto* dialog = DialogManager::Instance()->CreateDialog<AllMissionDialog>(
        "Common/Prefabs/Manager/Dialog/Contents/Mission/AllMissionContents");
    dialog->Frame->setFrameSize(720, 504);
    dialog->Frame->SetTitleLabel(std::move(title));
    if (isBoxFull)
        notes.insert(notes.begin(), {"所持数がいっぱいです", "受け取れなかったものは、まだ残っています"});
    for (const RewardNote& note : notes) {
        auto* line = ObjectUtil::AddChild(dialog->_contents.Get(), dialog->_missionListContentPrefab)
                         ->Get<RewardLine>();
        line->Show(note);
        if (messages == Scrolling) line->ScrollMessage();
    }
    dialog->_scrollRect->movement = ScrollView::Movement::Clamped;
    dialog->AddClosingButton(DialogFrame::ButtonType::OK, DialogFrame::ButtonPosition::Center);
    return dialog;
}

void AllMissionDialog::OnShowComplete() {
    DialogContents::OnShowComplete();
    _scrollRect->ScrollToTop();
    _scrollRect->movement = ScrollView::Movement::Elastic;
}
