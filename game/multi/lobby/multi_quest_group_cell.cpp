#include "game/multi/lobby/multi_quest_group_cell.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/ui/layout.h"
#include "game/assets/remote_picture.h"
#include "game/ui/object_util.h"

void MultiQuestDifficultyCell::Init(const ResponseQuestEventList::MultiQuestData& quest,
                                    DifficultyHook onSelect) {
    QuestId = quest.mst_multi_quest_id;
    Difficulty = quest.difficulty;
    _onSelectDifficulty = std::move(onSelect);
    object().name = fmt::format("Difficulty{}", Difficulty);
    _difficultyImage->sprite = Sprite::Find(fmt::format("Multi/Sprites/1144_difficulty_{:02}", Difficulty));
}

void MultiQuestGroupCell::Init(const Difficulties& difficulties, DifficultyHook onSelect) {
    const auto& easiest = difficulties.begin()->second;
    _questId = easiest.mst_multi_quest_id;
    _onSelectDifficulty = std::move(onSelect);
    object().name = fmt::format("Quest{}", _questId);
    _name->text = easiest.name;
    RemotePicture::Show(*_banner, ResourceManager::MultiQuestLobbyBanner,
                        fmt::format("multi_{:03}_s", _questId));
    for (const auto& [difficulty, quest] : difficulties) {
        Object* cell = ObjectUtil::AddChild(_difficultyParent.Get(), _difficultyPrefab);
        cells_.emplace_back(cell->Get<MultiQuestDifficultyCell>())->Init(quest, _onSelectDifficulty);
    }
}

void MultiQuestGroupCell::OnClick() {
    _IsOpen = !_IsOpen;
    _onSelectDifficulty(_questId, 0, object());
}

void MultiQuestGroupCell::OpenAndSelect(int difficulty) {
    _IsOpen = false;
    OnClick();
    Layout::Refresh(*_difficultyParent);
    SetDrawerHeight(_difficultyParent->Size().y);
    for (const Ref<MultiQuestDifficultyCell>& cell : cells_)
        if (cell->Difficulty == difficulty) cell->OnClick();
}

void MultiQuestGroupCell::Update() {
    constexpr float longestStep = 50;
    const float height = _difficultyCellMask->Size().y, goal = _IsOpen ? _difficultyParent->Size().y : 0;
    SetDrawerHeight(height + std::clamp((goal - height) / 4, -longestStep, longestStep));
}

void MultiQuestGroupCell::SetDrawerHeight(float height) {
    _difficultyCellMask->SetSize({_difficultyCellMask->Size().x, height});
}
