#include "game/rooms/service/room_protocol.h"

#include <fmt/format.h>

std::string RoomTopics::List() const { return fmt::format("r1/{}/list", version); }
std::string RoomTopics::Ask(int user) { return fmt::format("r1/ask/{}", user); }
std::string RoomTopics::Answer(int user) const { return fmt::format("r1/{}/answer/{}", version, user); }
std::string RoomTopics::Gone(int user) { return fmt::format("r1/gone/{}", user); }

std::string RoomTopics::Roster(const std::string& key) const {
    return fmt::format("r1/{}/room/{}/roster", version, key);
}

std::string RoomTopics::Object(const std::string& key, int user, int actor, std::string_view kind) const {
    return fmt::format("r1/{}/room/{}/obj/{}/{}/{}", version, key, user, actor, kind);
}

std::string RoomTopics::Objects(const std::string& key) const {
    return fmt::format("r1/{}/room/{}/obj/#", version, key);
}

bool RoomTopics::IsWord(std::string_view text) {
    constexpr std::string_view letters = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_-";
    return !text.empty() && text.size() <= 64 && text.find_first_not_of(letters) == text.npos;
}
