// The one way from scene to scene: folds the screen and its frame, covers them, fetches the scene, loads it and uncovers
// it. It refuses a change while another one runs.
#pragma once

#include <memory>
#include <string>

#include "engine/files/bundle_load.h"
#include "engine/scene/callback.h"
#include "engine/scene/routine.h"
#include "engine/scene/singleton_mono.h"
#include "game/app/scenes/scene_history.h"

class TransitionManager : public SingletonMono<TransitionManager> {
    FIELDS(TransitionManager, SingletonMono<TransitionManager>, )
    static constexpr PrefabAttribute prefab{"Common/Prefabs/Manager/Transition/TransitionManager", true};

    // With the white fade or at once. An empty name goes back. `complete` is not called when the change is refused,
    // nor when its owner went with the old scene.
    void LoadSceneEffect(std::string scene, Callback<> complete = {});
    void LoadScene(std::string scene, Callback<> complete = {});
    // The first, but for what must not be lost: it waits for a change that is under way.
    Routine OpenScene(std::string scene);
    static Until Settled();  // no change is under way
    void ReConnect();        // not called yet: begins the scene's download anew, if one is under way

    // Decodes what the code of the scene of that name opens at once. The client fills it in.
    static inline Callback<std::string> PrepareMore;

    void Awake() override;

    // Between the press that leaves a screen and the change of scene: whatever changes the scene by itself waits.
    bool IsLeaving() const { return !leaving_.IsDone(); }

    bool IsTransition = false;
    std::string NowSceneName;   // where the last change led to
    std::string LastSceneName;  // where it came from
    SceneHistory StackSceneName;
    float SceneDownloadProgress = 0, SceneLoadProgress = 0;

  private:
    void Leave(std::string scene);
    Routine AnswerAndGo();
    void EndLeaving();
    static bool Opens(const std::string& scene);
    void Begin(std::string to, Callback<> complete, bool withFade);
    Routine Change(std::string scene, Callback<> complete, bool withFade);
    void Fetch(const std::string& scene);
    Routine Arrive();
    Routine Fail();
    bool Load(const std::string& scene);

    std::unique_ptr<BundleLoad> download_;
    Routine leaving_;
    std::string destination_;
    Ref<Object> touchBlock_;
};
