// The scene "Adv": fetches a scenario and all that it names, lets AdvPlayer play it, serves the buttons, tells the server
// that it was read, and leaves.
#pragma once

#include <string>
#include <vector>

#include "game/app/frame/screen.h"
#include "game/data/master/scenarios.h"
#include "game/story/player/adv_player.h"

class AdvControl : public Screen {
  public:
    // Fades to the scene, which plays the scenarios one after the other and then comes back by itself.
    static void Play(AdvType type, std::vector<int> mstAdvIds);
    // The same for whoever changes the scene himself. Nothing of an earlier start is left.
    static void Prepare(AdvType type, std::vector<int> mstAdvIds);

    static inline int _mstAdvId = 0;
    static inline AdvType _advType{};
    static inline std::vector<int> _communicationMstAdvIds;  // still to play, the running one first
    static inline std::string _lastSceneName;                // where to return to

    FIELDS(AdvControl, Screen,
        (Ref<AdvPlayer>, _advPlayer)
        (Ref<Image>, _autoButtonImage)
        (Ref<Object>, _mask)
        (Ref<Object>, _controls))  // the window and the buttons, shown once the scenario runs
    ACTIONS(AdvControl, OnClickTextField, OnAutoButton, OnLogButton, OnCloseButton, OnSkipButton, OnClickSettingButton)

    void OnClickTextField();
    void OnAutoButton();
    void OnLogButton();
    void OnCloseButton();
    void OnSkipButton();
    void OnClickSettingButton();

    void Start() override;
    bool IsReady() const override { return _controls->IsActive(); }

  private:
    void ResourceLoad(AdvData data);
    Routine ShowGauge();
    void OnCompleteAllLoad();
    void StartScenario();
    void GiveUp();
    void ConnectAdvEnd();
    void SetEnding(bool isEnding);
    Routine GoOn();

    AdvData data_;  // until all is loaded
    Routine gauge_;
    bool lacksFiles_ = false;    // a picture or a sound has not come
    bool _isConnecting = false;  // from the end on, unless the server refuses it
};
