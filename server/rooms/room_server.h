// The room service as the game server runs it: a broker, the clerk on a thread of his own, and the logins and rights
// that the broker is told.
#pragma once

#include <atomic>
#include <mutex>
#include <thread>

#include "server/rooms/broker.h"
#include "server/rooms/clerk.h"

class RoomServer : public RoomDoor {
  public:
    ~RoomServer() override;

    Outcome Start(const std::filesystem::path& folder);

    std::string Url() const override;
    void Admit(int user, std::string_view session) override;
    void Dismiss(int user) override;
    std::optional<Party> PartyOf(int user, std::string_view room) override;

    pid_t BrokerProcess();

  private:
    struct Guest {
        std::string session, login;
        double until = 0;
    };

    void Run();
    void DismissLateGuests();
    void TellBroker();

    std::mutex mutex_;
    Broker broker_;
    std::optional<Clerk> clerk_;
    std::string clerkLogin_;
    std::map<int, Guest> guests_;  // by user
    std::atomic<bool> isEnding_ = false;
    std::thread thread_;
};
