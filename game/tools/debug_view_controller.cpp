#include "game/tools/debug_view_controller.h"

#include "engine/scene/game.h"
#include "game/data/game_settings.h"

void DebugViewController::CreateForDevelop() {
    allowed = GameSettings::_connectTarget == GameSettings::Develop;
    if (allowed) Templates::Create("Tools/Prefabs/IngameDebugView");
}

void DebugViewController::Awake() {
    if (m_Instance) return Release();
    m_Instance = this;
    Game::Current().Keep(object());
}
