#include "server/rooms/room_server.h"

#include <poll.h>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "game/rooms/service/room_client.h"

namespace {

constexpr const char* clerkName = "clerk";
// After the last look at the event list. It keeps the broker's files short, and ends a seat that nobody gave up.
constexpr double guestSeconds = 6 * 60 * 60;

// "%u" is whoever has logged in. What is not listed is forbidden.
constexpr const char* commonRights = R"(pattern write r1/+/ask/%u
pattern write r1/+/gone/%u
pattern read r1/+/answer/%u
pattern read r1/+/list
user clerk
topic readwrite r1/#
)";

double Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

std::string RightsOf(const RoomBook::Room& room, const RoomBook::Seat& seat) {
    if (!seat.IsHeld()) return "";
    const RoomTopics topics{room.lobby};
    const int user = seat.player.UserId;
    std::string rights = fmt::format("user {}\ntopic read {}\ntopic read {}\n", user,
                                     topics.Roster(room.Key()), topics.Objects(room.Key()));
    for (const std::string_view kind : {RoomClient::playerKind, RoomClient::roomKind})
        rights += fmt::format("topic write {}\n", topics.Object(room.Key(), user, seat.player.actor, kind));
    return rights;
}

}  // namespace

RoomServer::~RoomServer() {
    isEnding_ = true;
    if (thread_.joinable()) thread_.join();
}

Outcome RoomServer::Start(const std::filesystem::path& folder) {
    LineOptions line{.clientId = clerkName, .user = clerkName, .password = NewGuid()};
    clerkLogin_ = Broker::Login(line.user, line.password);
    if (Outcome started = broker_.Start(folder, clerkLogin_, commonRights); !started) return started;
    line.url = Url();
    clerk_.emplace(std::move(line));
    clerk_->onChange = [this] { TellBroker(); };
    // Or the first asks would find nobody listening.
    for (const double limit = Now() + 20; !clerk_->IsUp(); poll(nullptr, 0, 1)) {
        if (Now() > limit) return Outcome::Failed("the broker does not let the clerk in");
        clerk_->Poll(Now());
    }
    thread_ = std::thread([this] { Run(); });
    return {};
}

std::string RoomServer::Url() const { return fmt::format("mqtt://127.0.0.1:{}", broker_.Port()); }

void RoomServer::Admit(int user, std::string_view session) {
    const std::lock_guard lock(mutex_);
    Guest& guest = guests_[user];
    guest.until = Now() + guestSeconds;
    if (guest.session == session) return;
    guest.session = session;
    guest.login = Broker::Login(std::to_string(user), session);
    TellBroker();
}

void RoomServer::Dismiss(int user) {
    const std::lock_guard lock(mutex_);
    if (guests_.erase(user) == 0) return;
    clerk_->book.Vacate(user);
    TellBroker();
}

std::optional<Party> RoomServer::PartyOf(int user, std::string_view room) {
    const std::lock_guard lock(mutex_);
    return clerk_->book.PartyOf(user, room);
}

pid_t RoomServer::BrokerProcess() {
    const std::lock_guard lock(mutex_);
    return broker_.Process();
}

void RoomServer::Run() {
    constexpr int napMilliseconds = 50;
    for (pollfd line{-1, POLLIN}; !isEnding_; poll(&line, 1, napMilliseconds)) {
        const std::lock_guard lock(mutex_);
        broker_.Watch();
        DismissLateGuests();
        clerk_->Poll(Now());
        line.fd = clerk_->Socket();
    }
}

void RoomServer::DismissLateGuests() {
    const double now = Now();
    const size_t dismissed = std::erase_if(guests_, [&](const auto& guest) {
        if (now < guest.second.until) return false;
        clerk_->book.Vacate(guest.first);
        return true;
    });
    if (dismissed > 0) TellBroker();
}

void RoomServer::TellBroker() {
    std::string logins = clerkLogin_, rights = commonRights;
    for (const auto& [user, guest] : guests_) logins += guest.login;
    for (const auto& [key, room] : clerk_->book.Rooms())
        for (const RoomBook::Seat& seat : room.seats) rights += RightsOf(room, seat);
    if (Outcome told = broker_.Allow(logins, rights); !told) Log::Error("{}", told.error);
}
