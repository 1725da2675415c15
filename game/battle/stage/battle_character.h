// Stands on every model of a battle: a fighter, its body, the background, a whole shot (BattleScene). It hangs on the
// model's nodes what its setting names, has other models built into it, plays its clip and tells of the end. The clip
// does the rest by switching nodes on. Made by `Builder` (character_builder.h).
#pragma once

#include <any>

#include "engine/anim/animation_clip.h"
#include "engine/scene/query.h"
#include "game/assets/sprite_anim_list.h"
#include "game/battle/stage/nodes/kept_offset.h"

class Prefab;

namespace battle {

class AudioList;
class BattleCharacterStatus;
class BattleScene;
class BattleSortSetting;
class BattleWaitScene;
class EffectList;
class ICharacter;
struct BattleSceneSetting;
struct CharacterSetting;

class BattleCharacter : public Component {
    FIELDS(BattleCharacter, Component, )
    ACTIONS(BattleCharacter, OnCharacterAnimeEnd, OnDamageEnable)

    struct Builder;

    // What a change of speed leaves alone, as bits.
    enum ChangeableRange {
        AllTarget = 0,
        NoneChildren = 1,
        NoneEffect = 2,
        NoneCharacter = 4,
        NoneBackground = 8,
        SelfEffect = NoneChildren | NoneCharacter | NoneBackground,
        SelfCharacter = NoneChildren | NoneEffect | NoneBackground,
        SelfBackground = NoneChildren | NoneEffect | NoneCharacter,
    };

    // (builder, setupNode, id, isEnemy, anime, extra): completes the builder and builds, or answers none. `id` is a
    // slot, or 0 for the asker's own body; an `anime` below 0 leaves the choice to who answers.
    using SetupCharacterCallback =
        Query<BattleCharacter*, Builder&, const std::string&, int, bool, int, const std::any&>;
    // (character, targetNode, extra): puts the one in the place of the other, as `TakePlaceOf` does.
    using ChangeCharacterCallback = Callback<BattleCharacter&, Object&, const std::any&>;
    using StartSpriteCallback = Query<Object*, const SpriteAnimParam&>;
    using CharacterAnimeEndHandler = Callback<BattleCharacter&>;

    // A model that was built into this one.
    struct AppendCharacter {
        std::string Path;
        Ref<BattleCharacter> Character;
        bool m_isAlive = true;
    };

    SetupCharacterCallback onSetupCharacter;
    ChangeCharacterCallback onChangeCharacter;
    StartSpriteCallback onStartSprite;
    CharacterAnimeEndHandler onCharacterAnimeEnd;

    // From the builder.
    int m_CharacterIndex = 0;  // its slot, below 0 among the enemies
    int m_AnimeNumber = -1;
    std::shared_ptr<const Prefab> m_BaseModel, m_AppendModel;
    Shared<AnimationClip> m_AnimeClip;
    std::shared_ptr<const BattleSceneSetting> m_SceneSetting;
    std::shared_ptr<const BattleSortSetting> m_SortSetting;
    Ref<EffectList> m_EffectList;
    Ref<AudioList> m_SoundEffectList, m_VoiceList;
    Ref<SpriteAnimList> m_SpriteAnimList, m_CutinSpriteList;
    std::any m_ExtraData;  // handed back in the callbacks
    std::vector<std::string> m_DisableNodes;
    std::vector<int> m_DisableNodeIds;  // of the nodes "parts_break_..." that stay hidden
    Vec3 m_OffsetPosition;              // in the world, on top of what the clip says
    std::string m_OffsetNodePath;       // the offset is shortened, once, by this node's x
    ICharacter* m_CharacterInterface = nullptr;

    // Of an action's scene; they are set before the setting is applied.
    void SetTargets(BattleCharacterStatus* attackChara, std::vector<BattleCharacterStatus*> targets);
    void SetDamageCharacterIndex(int index);  // once for each hit
    Ref<BattleWaitScene> m_BattleWaitScene;
    Ref<BattleScene> m_DefenseScene;

    void SetupFromSceneSetting();
    std::vector<AppendCharacter> m_AppendCharacterList;

    // Builds a fighter in the place of `target`, which may be one built before. When none comes, `target` stays.
    virtual BattleCharacter* SetupCharacterNode(Object& target, int charIndex, int animeNumber);
    // Its name and place, hidden if that is a hidden fighter; `target` goes.
    void TakePlaceOf(Object& target);

    // Letter case does not matter, but below the own object (no `root`) an exact match comes first.
    Object* FindChildTransform(std::string_view path, const Object* root = nullptr) const;
    static Object* SearchNode(Object& root, std::string_view searchName);

    void PlayAnime();  // from its start; without a clip, the end comes in the next frame
    void SetAnimeSpeed(float speed, int range);
    // What SetAnimeSpeed said last, for what is built into it later.
    float m_BackgroundSpeed = 1, m_CharacterSpeed = 1, m_ParticleSpeed = 1;
    float m_ChildrenCharacterSpeed = 1, m_ChildrenParticleSpeed = 1;

    void OnCharacterAnimeEnd() { onCharacterAnimeEnd(*this); }
    void OnDamageEnable() {}  // marks a hit in a clip, for the skip

    void Awake() override;
    void Start() final;
    void Update() override { offset_.BeforeAnimation(object()); }
    void LateUpdate() override;

  protected:
    virtual void SetupModel();  // at its start
    virtual const char* EndEvent() const { return "OnCharacterAnimeEnd"; }
    virtual BattleCharacter* Background() const { return nullptr; }

  private:
    void SetupNodes(const BattleSceneSetting& setting);
    void SetupCharacter(Object& node, const CharacterSetting& setting);
    void SetupTiming();

    BattleCharacterStatus* m_AttackCharaStatus = nullptr;
    std::vector<BattleCharacterStatus*> m_Targets;
    std::vector<int> m_DamageCharacterIndices;
    KeptOffset offset_;
    int64_t builtInFrame_ = 0;
    int nesting_ = 0;  // how many models it is built into
};

}  // namespace battle
