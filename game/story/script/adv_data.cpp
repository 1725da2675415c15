#include "game/story/script/adv_data.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/text.h"

namespace {

constexpr std::string_view playerTag = "[プレイヤー]";

auto FindKey(auto& keys, int number) {
    return std::ranges::find(keys, number, &std::pair<int, std::string>::first);
}

}  // namespace

std::string AdvFigure::BodyName() const {
    return costumeId ? fmt::format("chara_body_{:03}_{:02}", id, *costumeId) : fmt::format("enemy_{}", id);
}

std::string AdvFigure::FaceName(int face) const { return fmt::format("chara_face_{:03}_{:02}", id, face); }

std::string AdvPage::GetTalkerName() const { return Replace(_talkerName, playerTag, _dummyUserName); }

std::string AdvPage::GetMainText() const { return Replace(_mainText, playerTag, _dummyUserName); }

int AdvPage::TalkerId() const {
    int talker = 0;
    for (const auto& [number, slot] : slots) {
        if (_talkerName.empty() || !slot._activePictureFlg || !slot._position) continue;
        if (talker || !slot._position->costumeId) return 0;
        talker = slot._position->id;
    }
    return talker;
}

std::vector<std::string> AdvPage::Choices() const {
    const auto first = FindKey(_movePositionKey, 0);
    if (first == _movePositionKey.end() || first->second.empty()) return {};
    std::vector<std::string> keys;
    for (const auto& [number, key] : _movePositionKey) keys.push_back(key);
    return keys;
}

void AdvPage::setMovePositionKey(int number, std::string key) {
    if (FindKey(_movePositionKey, number) != _movePositionKey.end()) ++number;
    const auto taken = FindKey(_movePositionKey, number);
    if (taken != _movePositionKey.end())
        taken->second = std::move(key);
    else
        _movePositionKey.emplace_back(number, std::move(key));
}

bool AdvPage::HasLabel(const std::string& name) const { return std::ranges::count(labels, name) > 0; }

int AdvData::GetExistMovePositionKey(const std::string& key, int fromPage) const {
    for (int page = fromPage; page < getMaxPage(); ++page) {
        if (!pages[page].HasLabel(key)) continue;
        Log::Info("移動先検索:{}{}", key, page);
        return page;
    }
    return -1;
}
