#include "game/ui/dialog/simple_dialog.h"

#include "game/ui/dialog/dialog_manager.h"

namespace {

SimpleDialog* Create(std::string title, std::string message) {
    auto* dialog = DialogManager::Instance()->CreateDialog<SimpleDialog>(
        "Common/Prefabs/Manager/Dialog/Contents/SimpleContents");
    dialog->m_Title = std::move(title);
    dialog->m_Message = std::move(message);
    return dialog;
}

}  // namespace

SimpleDialog* SimpleDialog::CreateOneButton(std::string title, std::string message, Callback<> positive,
                                            ButtonType positiveButton) {
    SimpleDialog* dialog = Create(std::move(title), std::move(message));
    dialog->AddClosingButton(positiveButton, DialogFrame::ButtonPosition::Center, std::move(positive));
    return dialog;
}

SimpleDialog* SimpleDialog::CreateTwoButton(std::string title, std::string message, Callback<> positive,
                                            Callback<> negative, ButtonType positiveButton,
                                            ButtonType negativeButton) {
    SimpleDialog* dialog = Create(std::move(title), std::move(message));
    dialog->AddClosingButton(positiveButton, DialogFrame::ButtonPosition::Right, std::move(positive));
    dialog->AddClosingButton(negativeButton, DialogFrame::ButtonPosition::Left, std::move(negative));
    return dialog;
}

void SimpleDialog::LeaveRoomAbove(float height) {
    for (Object* text : {_scrollTextObj.Get(), &_noScrollText->object()}) {
        Rect place = text->GetRect();
        place.SetOffsets(place.LowerLeftOffset(), place.UpperRightOffset() - Vec2{0, height});
        text->SetRect(place);
    }
}

void SimpleDialog::Start() {
    Frame->SetTitleLabel(m_Title);
    _contentsText->text = _noScrollText->text = m_Message;
    const bool fits = _contentsText->PreferredHeight() <= _scrollTextObj->Size().y;
    _scrollTextObj->SetActive(!fits);
    _noScrollText->object().SetActive(fits);
    _scrollRect->ScrollToTop();
}

void SimpleDialog::OnShowComplete() {
    _scrollRect->ScrollToTop();
    DialogContents::OnShowComplete();
}
