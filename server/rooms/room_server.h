// The room service as the game server runs it: the clerk on a thread of his own, beside a real broker, whom he tells the
// logins and the rights. Only that thread ever waits for the broker.
#pragma once

#include <sys/eventfd.h>

#include <atomic>
#include <thread>

#include "server/rooms/broker.h"
#include "server/rooms/clerk.h"

class RoomServer : public Clerk {
  public:
    using Clerk::Clerk;
    ~RoomServer() override;

    Outcome Start(const std::filesystem::path& folder);

    pid_t BrokerProcess() const { return broker_.Process(); }

  private:
    void OnSessions() override;
    void OnRooms() override;
    void Run();
    void TellLogins();
    void Tell();

    Broker broker_;
    Broker::Logins logins_;
    std::string rights_;
    std::string failure_;  // why the broker has not got them
    double nextLogins_ = 0;
    std::atomic<bool> hasNewSessions_ = false, isEnding_ = false;
    const int bell_ = eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC);  // wakes the thread
    std::thread thread_;
};
