#include "game/rooms/room_names.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "game/data/common_data.h"
#include "game/data/game_settings.h"
#include "game/data/user/typed_number.h"

namespace {

constexpr int buckets = 100;

int LobbyOf(int bucket, int threshold) { return bucket / std::max(threshold, 1); }
int LastLobby(int threshold) { return LobbyOf(buckets - 1, threshold); }

}  // namespace

int RoomNames::MyHostLobbyId(int threshold) {
    return LobbyOf(CommonData::_header.TrnUserId() % buckets, threshold);
}

int RoomNames::RandomLobbyId(int threshold) { return Random::Shared().Range(0, LastLobby(threshold) + 1); }

int RoomNames::RoomIdToLobbyId(std::string_view roomId, int threshold) {
    return std::clamp(ToInt(roomId).value_or(0) % buckets, 0, LastLobby(threshold));
}

std::string RoomNames::TypedRoomId(std::string_view typed) { return Replace(PlainDigits(typed), " ", ""); }

std::string RoomNames::LobbyIdToString(int lobbyId) {
    return fmt::format("{}_lobby{:02}", GameSettings::TargetNames[GameSettings::_connectTarget], lobbyId);
}

std::string RoomNames::RoomName(std::string_view version, int number) {
    return fmt::format("{:04}{}", number, version.substr(std::max<size_t>(version.size(), 2) - 2));
}
