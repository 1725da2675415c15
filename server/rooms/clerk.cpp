#include "server/rooms/clerk.h"

#include <utility>

#include "engine/base/json.h"
#include "engine/base/text.h"
#include "game/rooms/service/room_client.h"

namespace {

constexpr double listSeconds = 1;  // every change of any room would otherwise go to all in the lobby

}  // namespace

void Clerk::Poll(double now) {
    Letters answers;
    bool cameUp = false;
    for (const LineEvent& event : line_->Poll(now)) {
        if (event.kind == LineEvent::Message) {
            Read(event, now, answers);
            continue;
        }
        isUp_ = event.kind == LineEvent::Up;
        cameUp |= isUp_;
        if (isUp_) ComeUp(event.isResumed, now);
    }
    if (!isUp_) return;  // nobody can come back meanwhile, so no seat runs out

    book.Expire(now);
    const std::vector<RoomBook::Room> changed = book.TakeChanged();
    if (cameUp || !changed.empty()) onChange();
    for (const RoomBook::Room& room : changed) Publish(room);
    for (const RoomBook::Notice& notice : book.TakeNotices())
        line_->Publish(RoomTopics{notice.lobby}.Answer(notice.user),
                       WriteJson(RoomAnswer{.connection = notice.connection}));
    for (const auto& [topic, answer] : answers) line_->Publish(topic, answer);
    PublishLists(now);
}

// A broker that has forgotten the clerk has forgotten the rosters and the wills too.
void Clerk::ComeUp(bool isResumed, double now) {
    for (const std::string_view filter : {RoomTopics::everyAsk, RoomTopics::everyGone})
        line_->Subscribe(std::string(filter));
    if (!isResumed) book.CallRoll(now);
}

// The broker lets only that user write under a topic that ends with his id.
void Clerk::Read(const LineEvent& message, double now, Letters& answers) {
    const auto levels = Split(message.topic, '/');
    if (message.isRetained || levels.size() != 4 || message.payload.size() > RoomTopics::largestMessage)
        return;
    const RoomTopics topics{std::string(levels[1])};
    const int user = ToInt(levels[3]).value_or(0);
    if (!RoomTopics::IsWord(topics.version)) return;

    if (message.topic == topics.Gone(user)) {
        if (const auto connection = ToInt(message.payload)) book.Lose(user, *connection, now);
    } else if (RoomAsk ask; message.topic == topics.Ask(user) && ReadJson(message.payload, ask)) {
        answers.emplace_back(topics.Answer(user), WriteJson(book.Ask(topics.version, user, ask)));
    }
}

void Clerk::Publish(const RoomBook::Room& room) {
    const RoomTopics topics{room.lobby};
    staleLists_.insert(room.lobby);
    const bool hasEnded = room.Count(&RoomBook::Seat::IsHeld) == 0;
    line_->Publish(topics.Roster(room.Key()), hasEnded ? "" : WriteJson(room.Roster()), true);
    if (!hasEnded) return;
    for (const RoomBook::Seat& seat : room.seats)
        for (const std::string_view kind : {RoomClient::playerKind, RoomClient::roomKind})
            line_->Publish(topics.Object(room.Key(), seat.player.UserId, seat.player.actor, kind), "", true);
}

void Clerk::PublishLists(double now) {
    if (staleLists_.empty() || now < nextLists_) return;
    nextLists_ = now + listSeconds;
    for (const std::string& lobby : std::exchange(staleLists_, {})) {
        RoomList list;
        list.rooms = book.List(lobby);
        line_->Publish(RoomTopics{lobby}.List(), WriteJson(list), true);
    }
}
