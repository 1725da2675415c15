// For tests of the whole client: the room service inside this program. The broker is one in memory, which lets everybody
// in; the clerk is the real one, and works in the frames of the running Game, by its clock.
#pragma once

#include <mutex>

#include "engine/net/memory_broker.h"
#include "server/rooms/clerk.h"

class LocalRooms : public RoomDoor {
  public:
    MemoryBroker broker;

    void Poll(double now) {
        const std::lock_guard lock(mutex_);
        clerk_.Poll(now);
    }

    // Straight to the book, for a test that wants a seat and no client.
    RoomAnswer Ask(int user, const RoomAsk& ask, const std::string& lobby = "Local_lobby00") {
        const std::lock_guard lock(mutex_);
        return clerk_.book.Ask(lobby, user, ask);
    }

    std::string Url() const override { return broker.Url(); }
    void Admit(int, std::string_view) override {}
    void Dismiss(int user) override {
        const std::lock_guard lock(mutex_);
        clerk_.book.Vacate(user);
    }
    std::optional<Party> PartyOf(int user, std::string_view room) override {
        const std::lock_guard lock(mutex_);
        return clerk_.book.PartyOf(user, room);
    }

  private:
    std::mutex mutex_;  // the game server asks from its own thread
    Clerk clerk_{{.url = broker.Url(), .clientId = "clerk", .user = "clerk"}};
};
