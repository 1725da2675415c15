// What the game server needs of the room service: to let players in, and to know who sits where. No call waits for the
// network.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// A player as his account has him. The others see this name and level, whatever his client says.
struct RoomGuest {
    std::string session, nickName;
    int level = 0;
};

// A room as the start of a member's battle sees it.
struct Party {
    int64_t key = 0;  // of this room alone: its name will serve others
    int host = 0;     // the user who made it
    int questId = 0;
    int difficulty = 0;
    bool hasWon = false;  // this member, in this room
};

class RoomDoor {
  public:
    virtual ~RoomDoor() = default;

    virtual std::string Url() const = 0;
    virtual void Admit(int user, RoomGuest guest) = 0;  // he may log in with that session, and with no other
    virtual void Dismiss(int user) = 0;                 // he loses login and seat
    virtual std::optional<Party> PartyOf(int user, std::string_view room) = 0;  // none unless he is a member
    virtual void NoteStart(int64_t key) = 0;
    virtual void NoteWin(int64_t key, int user) = 0;
};
