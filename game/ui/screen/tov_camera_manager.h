// Stands on a camera of each scene and keeps everything in the shape that the screens are designed for: the largest part
// of the display that has it, with bars of one colour around. Follows when the display changes its shape.
#pragma once

#include "engine/draw/camera.h"
#include "engine/scene/object.h"

class TOVCameraManager : public Component {
    FIELDS(TOVCameraManager, Component,
        (Vec2, _aspect, 57, 32.1f)            // width to height
        (Color, backgroundColor, 0, 0, 0, 1))  // of the bars

    static constexpr int Order = -999;  // others find the cameras fitted

    // A display whose upper edge is cut out and whose lower edge belongs to the system, held sideways.
    static bool CheckIphoneX();
    // The part of a screen that such a design fills, in fractions.
    static Box ViewportFor(Vec2 screen, Vec2 aspect);

    void Awake() override;
    void Update() override;

  private:
    void SetCanvasScale();
    void CreateBackgroundCamera();
    void UpdateScreenRate();

    static inline Ref<Object> _backgroundCamera;  // goes with its scene
    Vec2 fitted_;                                 // the screen
};
