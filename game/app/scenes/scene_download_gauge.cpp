#include "game/app/scenes/scene_download_gauge.h"

#include "game/app/scenes/transition_manager.h"

void SceneDownloadGauge::Update() {
    const TransitionManager& change = *TransitionManager::Instance();
    m_Gauge->fillAmount = (change.SceneDownloadProgress + change.SceneLoadProgress) * 0.5f;
}
