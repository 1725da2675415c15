#include "game/app/linkage/linkage_select_view.h"

#include "game/api/connection_manager.h"
#include "game/api/endpoints/account.h"
#include "game/app/linkage/data_linkage_view_control.h"
#include "game/data/player_prefs_data.h"

void LinkageSelectView::OnEnable() { Setup("DataLinkage/title_pcrendou", *_pcToSpButton, *_spToPcButton); }
void LinkageSelectView::SetupFromPC() { Setup("DataLinkage/title_sprendou", *_spToPcButton, *_pcToSpButton); }

void LinkageSelectView::Setup(std::string_view title, Button& input, Button& issue) {
    const auto wire = [this](Button& button, std::string_view picture, bool isUsable, auto click) {
        button.Get<Image>()->sprite = Sprite::Find(picture);
        button.interactable = isUsable;
        button.onClick.Clear();
        button.onClick.Add(this, click);
    };
    const bool hasAccount =
        !PlayerPrefsData::DeviceId.Get().empty() || !PlayerPrefsData::LoginId.Get().empty();
    _titleImage->sprite = Sprite::Find(title);
    wire(input, "DataLinkage/3020_nyuryoku", true, [this] { OnClickInput(); });
    wire(issue, "DataLinkage/3020_hakkou", hasAccount, [this] { OnClickIssue(); });
}

void LinkageSelectView::OnClickInput() {
    object().GetInParents<DataLinkageViewControl>()->SwitchView(
        DataLinkageViewControl::View::INPUT_LINKAGE_CODE);
}

void LinkageSelectView::OnClickIssue() {
    ConnectionManager::Request(this, APIZemPublish(), {.success = [this](ResponseZemPublish& reply) {
        auto* control = object().GetInParents<DataLinkageViewControl>();
        control->_outputLinkageCodeView->Fill(reply);
        control->SwitchView(DataLinkageViewControl::View::OUTPUT_LINKAGE_CODE);
    }});
}
