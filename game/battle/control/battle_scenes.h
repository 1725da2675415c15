// Keeps the scenes that play, and the background that they pass on to one another. It plays the movies itself; the scenes
// of actions and the one between them are built by ActionPlayback and WaitPlayback.
#pragma once

#include "engine/anim/animator.h"
#include "game/battle/control/battle_cast.h"
#include "game/battle/control/battle_films.h"

namespace battle {

class BattleScenes {
  public:
    using SceneType = BattleScene::SceneType;

    float m_SkipTargetFrame = 1;  // the part of a clip that a skip jumps to

    BattleScenes(const BattleFacts& facts, BattleCast& cast, const BattleFilms& films);

    // With the model, the background, who answers its questions, and the battle's lists and hits.
    BattleScene::Builder BuilderFor(std::string_view model, Callback<> onEnd) const;

    // `ended` runs at once when the movie is missing.
    void PlayMovie(SceneType type, Callback<> ended);

    BattleScene* Playing(SceneType type) const;
    void SetPlayingScene(SceneType type, BattleScene& scene);
    void RemovePlayingScene(SceneType type);
    Object& RootObject();    // of an attack and its defense
    void DestroyAnmScene();  // all but the wait scene
    void ResetBackground() const;

    void OnSkip() const;
    bool CanSkip() const;  // until shortly before the first hit of an action

  private:
    void CreateBackground();

    BattleFacts facts_;
    BattleCast& cast_;
    const BattleFilms& films_;
    Ref<BattleCharacter> m_Background;
    Ref<BattleScene> m_MovieScene;
    std::map<SceneType, Ref<BattleScene>> m_PlayingScenes;
    Ref<Object> m_RootObject;
};

}  // namespace battle
