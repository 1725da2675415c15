#include "game/app/linkage/linkage_select_view.h"

#include "game/api/connection_manager.h"
#include "game/api/endpoints/account.h"
#include "game/app/linkage/data_linkage_view_control.h"
#include "game/data/player_prefs_data.h"

void LinkageSelectView::OnEnable() {
    _spToPcButton->interactable =
        !PlayerPrefsData::DeviceId.Get().empty() || !PlayerPrefsData::LoginId.Get().empty();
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
