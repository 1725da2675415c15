// The option panel, which the common frame's menu opens: volumes, frame rate and notifications. It is made when it is first
// asked for and goes when it is closed, or with its scene. It lies below the frame, whose back button closes it.
#pragma once

#include "engine/scene/singleton_mono.h"
#include "engine/scene/tween.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "game/data/player_prefs_data.h"

class OptionManager : public SingletonMono<OptionManager> {
    FIELDS(OptionManager, SingletonMono<OptionManager>,
        (Ref<CanvasGroup>, m_Group)
        (Ref<Image>, _allApRecoveryButton)
        (Ref<Image>, _operationButton)
        (Ref<Image>, _vibratorButton)
        (std::vector<SpritePtr>, _pushButtonList))  // off, on
    ACTIONS(OptionManager, closeButtonClick, allApRecoveryButtonClick, operationButtonClick,
            vibratorButtonClick)

    static constexpr PrefabAttribute prefab{"Option/Prefabs/OptionManager", true};

    bool _isOpen = false;

    void openOption();
    void closeOption();
    void closeButtonClick() { closeOption(); }

    void allApRecoveryButtonClick();
    void operationButtonClick() { Flip(PlayerPrefsData::TellsOfNews); }
    void vibratorButtonClick();

    // The device tells the player when all AP are back, if he wants it to. Set anew with every reply.
    static void setAlarmApRecovery();
    static void cancelAlarm();

    void Awake() override;

  private:
    Tween FadeTo(float goal);
    void Flip(Preference<int>& isOn);
    void ShowSwitches();
};
