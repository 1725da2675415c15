// Shows a scenario's pages and plays their sounds, for AdvPlayback. AdvControl starts it once everything is loaded, and
// forwards the taps on the buttons.
#pragma once

#include "game/audio/audio.h"
#include "game/story/player/adv_effect.h"
#include "game/story/player/adv_selectable_control.h"
#include "game/story/player/back_log_control.h"
#include "game/story/player/character_layer_control.h"
#include "game/story/script/adv_playback.h"

class AdvPlayer : public Component, AdvPlayback::View {
    FIELDS(AdvPlayer, Component,
        (Ref<Text>, _message)
        (Ref<Text>, _talkingCharacterName)
        (Ref<Object>, _namePlate)  // hidden while nobody talks
        (Ref<Object>, _tapWaitIcon)
        (Ref<Image>, _background)
        (Ref<AdvSelectableControl>, _selectableControl)
        (Ref<BackLogControl>, _backlogControl)
        (Ref<CharacterLayerControl>, _characterLayerControl)
        (Ref<AdvEffect>, _advEffect))

    bool TapWaitActiveSelf() const;
    void Silence();  // stops voice and sound effects, which would otherwise go on in the next scene

    void Update() override;
    void LateUpdate() override;
    void OnDestroy() override { Silence(); }

    AdvPlayback playback{*this};
    AdvResources resources;
    Callback<> onEnd;

  private:
    void SetScene(const AdvPage& page) override;
    void PlayEffect(const AdvPage& page) override;
    void PlaySe(const std::string& name) override;
    void AddToLog(const AdvPage& page) override;
    void Offer(const std::vector<std::string>& keys) override;
    void End() override { onEnd(); }

    void SetSounds(const AdvPage& page);
    void StopVoice();
    void PlayCharacterFade(const AdvPage& page);

    Ref<Audio> _playingVoice;
    std::vector<Ref<Audio>> effects_;
    std::vector<Routine> fades_;
};
