#include "game/app/maintenance/maintenance_control.h"

#include "engine/scene/game.h"
#include "game/api/shell.h"
#include "game/app/title/title_view_switcher.h"
#include "game/data/common_data.h"

void MaintenanceControl::Start() {
    _message->text = CommonData::_maintenanceMessage;
    // Neither the frame nor the music of the screen before may stay. Both are made anew when they are next needed.
    for (const char* manager : {"CommonManager", "SimpleAudioManager"})
        if (Object* left = Game::Current().Find(manager)) left->Destroy();
}

void MaintenanceControl::OnDisable() { CommonData::_maintenanceMessage.clear(); }

void MaintenanceControl::OnClickOk() {
    TitleViewSwitcher::_isPlaySplashFlg = false;
    Shell::OpenScene("Title");
}
