// Shows how far the next scene has come: half its download, half its loading.
#pragma once

#include "engine/ui/image.h"

class SceneDownloadGauge : public Component {
    FIELDS(SceneDownloadGauge, Component,
        (Ref<Image>, m_Gauge))

    void Update() override;
};
