// What the game server needs of the room service: to let players in, and to know who sits where.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// A room as its battle's start sees it.
struct Party {
    int64_t key = 0;  // of this room alone: its name will serve others
    int host = 0;     // the user who made it
    int questId = 0;
    int difficulty = 0;
    int capacity = 0;
};

class RoomDoor {
  public:
    virtual ~RoomDoor() = default;

    virtual std::string Url() const = 0;
    virtual void Admit(int user,
                       std::string_view session) = 0;  // he may log in there with it, and with no other
    virtual void Dismiss(int user) = 0;                // he loses login and seat
    virtual std::optional<Party> PartyOf(int user, std::string_view room) = 0;  // none unless he is a member
};
