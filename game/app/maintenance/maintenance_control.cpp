#include "game/app/maintenance/maintenance_control.h"

#include "game/api/shell.h"
#include "game/app/title/title_control.h"
#include "game/app/title/title_view_switcher.h"
#include "game/data/common_data.h"

void MaintenanceControl::Start() {
    _message->text = CommonData::_maintenanceMessage;
    TitleControl::LeaveGame();  // the only way on leads to the title
}

void MaintenanceControl::OnDisable() { CommonData::_maintenanceMessage.clear(); }

void MaintenanceControl::OnClickOk() {
    TitleViewSwitcher::_isPlaySplashFlg = false;
    Shell::OpenScene("Title");
}
