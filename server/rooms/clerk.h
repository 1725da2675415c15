// The room book's end of the broker: takes the players' asks and last wills off a line, and publishes rosters, answers
// and room lists. The streams of a room pass him by.
#pragma once

#include <functional>

#include "engine/net/line.h"
#include "server/rooms/room_book.h"

class Clerk {
  public:
    explicit Clerk(LineOptions options) : line_(Line::Open(std::move(options))) {}

    RoomBook book;
    // Runs when the book has changed or the broker is new, before any player is told.
    std::function<void()> onChange = [] {};

    void Poll(double now);
    bool IsUp() const { return isUp_; }
    int Socket() const { return line_->Socket(); }

  private:
    using Letters = std::vector<std::pair<std::string, std::string>>;  // topics and payloads

    void ComeUp(bool isResumed, double now);
    void Read(const LineEvent& message, double now, Letters& answers);
    void Publish(const RoomBook::Room& room);
    void PublishLists(double now);

    std::unique_ptr<Line> line_;
    bool isUp_ = false;
    std::set<std::string> staleLists_;  // their lobbies
    double nextLists_ = 0;
};
