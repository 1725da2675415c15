#include "game/tools/viewer/speed_button.h"

#include "engine/scene/game.h"

namespace battle {

void SpeedButton::Start() {
    if (m_AutoLoader) FollowViewer();
}

// The first speed that is no slower, or else the last.
void SpeedButton::FollowViewer() {
    const float speed = Game::Current().timeScale = m_AutoLoader->m_PlaySpeed;
    m_Index = 0;
    while (m_Index + 1 < 速度設定.size() && 速度設定[m_Index].Speed < speed) m_Index++;
}

void SpeedButton::OnChange() {
    if (速度設定.empty()) return;
    m_Index = (m_Index + 1) % 速度設定.size();
    Game::Current().timeScale = 速度設定[m_Index].Speed;
    if (m_AutoLoader) m_AutoLoader->m_PlaySpeed = 速度設定[m_Index].Speed;
}

void SpeedButton::Update() {
    if (m_AutoLoader && Game::Current().timeScale != m_AutoLoader->m_PlaySpeed) FollowViewer();
    if (Image* image = Get<Image>(); image && !速度設定.empty()) image->sprite = 速度設定[m_Index].Image;
}

void SpeedButton::OnDestroy() { Game::Current().timeScale = 1; }

}  // namespace battle
