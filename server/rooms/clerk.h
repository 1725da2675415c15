// Keeps the room book and the list of guests. He takes the players' asks and last wills off a line, and publishes rosters,
// answers and room lists; the streams of a room pass him by. One thread polls him, and any may come to his door.
#pragma once

#include <mutex>

#include "engine/net/line.h"
#include "game/rooms/service/allowance.h"
#include "server/rooms/room_book.h"

class Clerk : public RoomDoor {
  public:
    // Of one user; more is dropped.
    static constexpr Allowance::Rate askRate{.perSecond = 5, .mostSaved = 30};
    // After the last look at the event list. It keeps the broker's files short, and ends a seat that nobody gave up.
    static constexpr double guestSeconds = 6 * 60 * 60;

    RoomBook book;  // under `mutex_` where there are threads

    explicit Clerk(const Design& design) : book(design) {}

    void Open(const std::string& url, const std::string& password = {});
    void Poll(double now);

    std::string Url() const override { return url_; }
    void Admit(int user, RoomGuest guest) override;
    void Dismiss(int user) override;
    std::optional<Party> PartyOf(int user, std::string_view room) override;
    void NoteStart(int64_t key, int user) override;
    void NoteWin(int64_t key, int user) override;

  protected:
    static constexpr const char* clerkName = "clerk";

    struct Guest : RoomGuest {  // one who was dismissed has no session
        double until = 0;
    };

    virtual void OnSessions() {}  // a guest's has changed; on any thread, under the lock
    virtual void OnRooms() {}     // one has changed, and no player is told yet; outside the lock

    std::unique_ptr<Line> line_;
    bool isUp_ = false;
    std::mutex mutex_;             // never held while the line or the broker is waited for
    std::map<int, Guest> guests_;  // by user

  private:
    using Letters = std::vector<std::pair<std::string, RoomAnswer>>;  // with their topics

    void ComeUp(bool isResumed, double now);
    void Read(const LineEvent& message, double now, Letters& answers);
    void Answer(int user, RoomAsk ask, Letters& answers);
    void Sweep(double now);
    void Publish(const RoomBook::Room& room);
    void PublishLists(double now);

    std::string url_;
    double now_ = 0;                       // under the lock
    std::map<int, Allowance> allowances_;  // by user
    std::set<std::string> staleLists_;     // their lobbies
    double nextLists_ = 0, nextSweep_ = 0;
};
