// The panels with which the title opens, one after another behind a fading mask; the last is the title itself. Behind it
// the game asks where its servers are, and only then takes the mask away. A tap on the title counts from the beginning.
#pragma once

#include <optional>

#include "engine/scene/routine.h"
#include "engine/ui/image.h"

class TitleViewSwitcher : public Component {
    FIELDS(TitleViewSwitcher, Component,
        (std::vector<Ref<Object>>, _panels)
        (Ref<Image>, _maskImage)
        (float, _fadeInTime, 1)
        (float, _fadeOutTime, 0.8f)
        (float, _waitTime, 1))

    // Leaves the opening panels out on the next visit, as after a maintenance.
    static inline bool _isPlaySplashFlg = true;

    // The voices that may call out the title.
    static constexpr int TitleCalls = 17;
    static std::string TitleCall(int index);

    void StartTitleViewSwitch();
    void ConnectGetUserData();  // not called yet: takes the account from a platform that knows the player
    void Update() override;
    void OnDisable() override { _isPlaySplashFlg = true; }

  private:
    enum class ConnectStatus { BEFORE, MIDST, AFTER };

    Routine PlayPanels(size_t first, bool reveal);
    Routine WaitForServer();
    void ShowPanel(size_t index);
    void Skip();
    Routine Fade(float from, float to, float seconds);
    void ConnectGetUrl();
    void EndConnect();

    size_t panel_ = 0;
    bool isPlaying_ = false;
    Routine playing_;
    std::optional<Vec2> tapped_;  // where the mask took a tap that was meant for the title
    ConnectStatus connectStatus = ConnectStatus::BEFORE;
};
