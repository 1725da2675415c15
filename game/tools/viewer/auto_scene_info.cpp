#include "game/tools/viewer/auto_scene_info.h"

#include <fmt/format.h>

#include "engine/base/text.h"

namespace battle {

namespace {

constexpr int firstEnemy = 1000;

std::optional<int> PartOf(const std::string& id, size_t index) {
    const std::vector<std::string> parts = Split(id, '_');
    return index < parts.size() ? ToInt(parts[index]) : std::nullopt;
}

std::string FolderOf(const CharacterPaths& who) {
    return fmt::format("Character/{}/{}/", AutoSceneInfo::GetCharacterRootDirectoryName(who.MainID()),
                       who.id);
}

std::string Below(const char* folder, const std::string& name) { return name.empty() ? "" : folder + name; }

}  // namespace

int CharacterPaths::MainID() const { return PartOf(id, 0).value_or(0); }
int CharacterPaths::SubID() const { return PartOf(id, 1).value_or(0); }
bool CharacterPaths::IsErrorID() const { return !PartOf(id, 0); }
bool CharacterPaths::IsEnemyScene() const { return MainID() >= firstEnemy; }

std::string CharacterPaths::SceneModelPath() const {
    return fmt::format("{}anm{:0{}}", FolderOf(*this), anime, anime < 0 ? 3 : 2);
}

std::string CharacterPaths::BaseModelPath() const { return FolderOf(*this) + "Base"; }
std::string CharacterPaths::TexturePath() const { return "BattleScene/" + FolderOf(*this) + "Textures"; }

std::string CharacterPaths::ListName() const {
    return fmt::format("{}/ch{:04}", AutoSceneInfo::GetCharacterRootDirectoryName(MainID()), MainID());
}

std::string CharacterPaths::Stored(std::string model) const {
    const std::string folder = FolderOf(*this);
    return MainID() != 0 && model.starts_with(folder) ? model.insert(folder.size(), id + "_") : model;
}

const char* AutoSceneInfo::GetCharacterRootDirectoryName(int id) {
    return id == 0 ? "Movie" : id < firstEnemy ? "Chara" : "Enemy";
}

Maybe<AttachCharacter>& AutoSceneInfo::Slot(int number, bool isEnemy) {
    Maybe<AttachCharacter>* const sides[][SlotCount] = {
        {&メイン, &味方サブ01, &味方サブ02, &味方サブ03, &味方サブ04, &味方サブ05},
        {&敵メイン, &敵サブ01, &敵サブ02, &敵サブ03, &敵サブ04, &敵サブ05}};
    return *sides[isEnemy][number >= 1 && number <= SlotCount ? number - 1 : 0];
}

std::string AutoSceneInfo::BackgroundEffectListPath() const {
    return Below("EffectInfo/Backgrounds/", m_BackgroundEffectListPath);
}

std::string AutoSceneInfo::BackgroundSoundEffectListPath() const {
    return Below("AudioInfo/SE/Backgrounds/", m_BackgroundSoundEffectListPath);
}

}  // namespace battle
