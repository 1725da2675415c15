#include "game/battle/stage/battle_scene.h"

#include "engine/anim/animator.h"
#include "engine/scene/game.h"
#include "game/battle/stage/cameras/battle_camera.h"
#include "game/battle/stage/locators/anime_locators.h"
#include "game/battle/stage/nodes/node_path.h"
#include "game/battle/stage/render_layers.h"
#include "game/battle/stage/sorting/battle_sort_base.h"

namespace battle {

namespace {

constexpr int slotWidth = 6, middleSlot = 2;

// So many slots towards the side that is attacked.
Vec3 SlotsAhead(int slots, bool isEnemyScene) {
    return {static_cast<float>(slotWidth * (isEnemyScene ? -slots : slots)), 0, 0};
}

}  // namespace

std::string_view BattleScene::NameOf(SceneType type) {
    constexpr std::string_view names[] = {"Opening", "BossEntry", "BattleWait", "Attack", "Deffence"};
    return names[static_cast<size_t>(type)];
}

void BattleScene::SetAttackSceneOffset(int setCharaId, bool isEnemyScene) {
    object().SetWorldPosition(SlotsAhead(-setCharaId, isEnemyScene));
}

void BattleScene::SetDeffenceSceneOffset(int attackId, int deffenceId, bool isEnemyScene) {
    object().SetWorldPosition(SlotsAhead(-middleSlot, isEnemyScene));
    m_StanbyPosition = SlotsAhead(middleSlot - deffenceId - attackId, isEnemyScene);
}

void BattleScene::SetDeffenceSceneOffset() { object().SetWorldPosition(m_StanbyPosition); }

Object* BattleScene::SeachBackgroundNode(Object& root) {
    return TraverseNode::First(root, [](const Object& node) {
        return NodePath::IsSame(node.name, "bg") || NodePath::IsSame(node.name, "background");
    });
}

void BattleScene::Adopt(BattleCharacter& background) {
    Object* node = SeachBackgroundNode(object());
    if (!node || node == &object()) return;
    Object& model = background.object();
    model.SetParent(node->Parent(), false);  // so that it brings no mirror along from the shot before
    node->SetScale(model.Scale());
    background.TakePlaceOf(*node);
    SetupBackgroundLayers(model);
    m_Background = &background;
}

void BattleScene::OnDestroy() {
    if (!m_Background || !NodePath::GetPath(&m_Background->object(), false, &object())) return;
    m_Background->object().SetParent(nullptr, false);
    m_Background->object().SetPosition({});
}

BattleCharacter* BattleScene::SetupCharacterNode(Object& target, int charIndex, int animeNumber) {
    BattleCharacter* fighter = BattleCharacter::SetupCharacterNode(target, charIndex, animeNumber);
    if (fighter && fighter->m_CharacterIndex != 0)
        BattleSortBase::AddTo(fighter->object())->m_SortSetting = fighter->m_SortSetting;
    return fighter;
}

void BattleScene::Awake() { builtInFrame_ = Game::Current().FrameCount(); }

void BattleScene::Start() {
    m_RootSortBase = BattleSortBase::AddTo(object());
    BattleCharacter::Start();
    for (Camera* camera : object().GetAllInChildren<Camera>())
        if (!camera->object().GetInParents<BattleCamera>()) camera->object().Add<BattleCamera>();
    SetupAnimeLocator(*this);
    m_RootSortBase->Setup();

    // Built amid a frame, it starts after that frame's steps, and would be drawn as no clip ever leaves it.
    Animator* animator = Get<Animator>();
    if (animator && builtInFrame_ == Game::Current().FrameCount()) animator->Animate();
    LateUpdate();
}

void BattleScene::LateUpdate() {
    if (m_RootSortBase && m_RootSortBase->CheckSort() != BattleSortBase::Due::Nothing)
        m_RootSortBase->Resort();
    BattleCharacter::LateUpdate();
}

}  // namespace battle
