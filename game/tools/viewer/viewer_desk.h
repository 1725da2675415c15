// What one sits at in the viewer's scene: it loads the packed bundles, adds a record for every shot to those that the scene
// lists, and wakes the viewer. Its arrows pick a fighter, a shot or an effect. When the pack tool has run, it opens the
// scene anew and goes on where it was.
#pragma once

#include "engine/scene/developer_tool.h"
#include "engine/ui/text.h"
#include "game/tools/viewer/auto_loader.h"
#include "game/tools/viewer/packed_bundles.h"

namespace battle {

class ViewerDesk : public DeveloperTool {
    FIELDS(ViewerDesk, DeveloperTool,
        (Ref<AutoLoader>, viewer)  // inactive, since its lists are in the bundles
        (Ref<Text>, fighterName)
        (Ref<Text>, shotName)
        (Ref<Text>, effectName)
        (Ref<Text>, repeatLabel)
        (Ref<Text>, pauseLabel)
        (Ref<Text>, notice))
    ACTIONS(ViewerDesk, StepFighter, StepShot, StepEffect, ToggleRepeat)

    static inline std::filesystem::path folder = "build/remote";  // beside the app package

    // By 1 or -1, round about. What is picked repeats.
    void StepFighter(int step);
    void StepShot(int step);
    void StepEffect(int step);  // it plays on the fighter as he stands
    void ToggleRepeat();

    void Start() override;
    void Update() override;
    void OnDestroy() override { Unload(); }

  private:
    struct Place {
        CharacterPaths shot;
        std::optional<size_t> effect;
        bool repeats = false;
        float speed = 1;
    };
    static inline std::optional<Place> kept_;  // while the scene opens anew

    void OnLoaded();
    void Unload();
    void Reopen();
    AutoSceneInfo* Shown() const;
    std::optional<size_t> Find(const std::string& id, std::optional<int> anime = {}) const;
    size_t Neighbour(size_t index, int step) const;
    void Pick(std::optional<size_t> index, std::optional<size_t> effect = {});
    void PlayEffect(BattleScene& scene) const;

    std::optional<PackedBundles> packed_;
    std::vector<ParticleParam> effects_;
    std::optional<size_t> effect_;
    Ref<BattleScene> lastScene_;
};

}  // namespace battle
