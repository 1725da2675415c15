#include "game/ui/screen/common_out_frame.h"

#include "engine/scene/game.h"
#include "game/ui/screen/tov_camera_manager.h"

void CommonOutFrame::Awake() {
    if (instance) return Destroy();
    instance = this;
    Game::Current().Keep(object());
    if (_panel && TOVCameraManager::CheckIphoneX()) _panel->SetPosition({0, 21, 0});
}
