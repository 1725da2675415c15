// Who sits in which room: all that must be decided once, one ask at a time. It knows no network and no clock; the clerk
// keeps it. A user has one seat at most.
#pragma once

#include <map>
#include <set>
#include <utility>

#include "engine/base/random.h"
#include "game/rooms/service/room_protocol.h"
#include "server/design.h"
#include "server/rooms/room_door.h"

class RoomBook {
  public:
    static constexpr double parkSeconds = 60;      // so long the seat of a lost member is held
    static constexpr double rollCallSeconds = 10;  // so long a member has to answer one
    static constexpr int mostGuesses = 10;         // of one user at one room's password
    static constexpr int mostVisits = 16;          // of one user in one room

    struct Seat {
        enum State { Present, Called, Parked, Left };

        RoomPlayer player;
        int connection = 0, number = 0;  // of the ask that took it
        State state = Present;
        double until = 0;  // when it is Called or Parked

        bool IsPresent() const { return state <= Called; }
        bool IsHeld() const { return state <= Parked; }
    };

    struct Room {
        int64_t key = 0;
        std::string lobby, name, password;
        RoomProperties properties;
        int maxPlayers = 0;
        bool isOpen = true, isVisible = true;
        int revision = 0;
        std::vector<Seat> seats{};  // all that it ever had, by actor
        std::map<int, int> guesses{};
        // User ids. Once somebody has started its quest, nobody is removed.
        std::set<int> starters{}, winners{};

        std::string Key() const { return std::to_string(key); }
        int Count(bool (Seat::*is)() const) const;
        bool MayShut(int user) const;
        RoomRoster Roster() const;
    };

    // Tells a member that his seat is in doubt or gone, so that he asks to rejoin.
    struct Notice {
        std::string lobby;
        int user = 0, connection = 0;
    };

    explicit RoomBook(const Design& design) : design_(design) {}

    RoomAnswer Ask(const std::string& lobby, int user, const RoomAsk& ask);
    void Lose(int user, double now);  // his last line is gone
    void Vacate(int user);
    void CallRoll(double now);  // after a time without news: who does not rejoin soon is lost
    void Expire(double now);
    // Nothing when the room has ended.
    void NoteStart(int64_t key, int user);
    void NoteWin(int64_t key, int user);

    // Each room that has changed since the last call, as it is now. One in which no seat is held has ended.
    std::vector<Room> TakeChanged();
    std::vector<Notice> TakeNotices() { return std::exchange(notices_, {}); }

    const std::map<int64_t, Room>& Rooms() const { return rooms_; }
    std::vector<ListedRoom> List(const std::string& lobby) const;
    std::optional<Party> PartyOf(int user, std::string_view room) const;

  private:
    struct Place {
        Room* room = nullptr;
        Seat* seat = nullptr;
    };

    RoomRefusal Create(const std::string& lobby, int user, const RoomAsk& ask);
    RoomRefusal Join(const std::string& lobby, int user, const RoomAsk& ask);
    RoomRefusal AskFromSeat(Place place, const RoomAsk& ask);
    void Sit(Room& room, int user, const RoomAsk& ask);
    void Set(Place place, Seat::State state, double until = 0);
    void Change(Room& room);
    Place PlaceOf(int user);
    Room* Find(const std::string& lobby, const std::string& name);

    const Design& design_;
    std::map<int64_t, Room> rooms_;                                  // by key
    std::map<std::string, std::map<std::string, int64_t>> lobbies_;  // the keys, by name
    std::map<int, std::pair<int64_t, int>> places_;                  // key and actor, by user
    std::set<int64_t> changed_;
    std::vector<Room> ended_;
    std::vector<Notice> notices_;
    Random keys_{Random::Shared().Next()};
};
