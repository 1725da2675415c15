// Shows how far the next scene has come: half its download, half its loading.
#pragma once

#include "engine/ui/image.h"
#include "game/app/scenes/transition_manager.h"

class SceneDownloadGauge : public Component {
    FIELDS(SceneDownloadGauge, Component,
        (Ref<Image>, m_Gauge))

    void Update() override {
        const TransitionManager& change = *TransitionManager::Instance();
        m_Gauge->fillAmount = (change.SceneDownloadProgress + change.SceneLoadProgress) * 0.5f;
    }
};
