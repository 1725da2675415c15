#include "engine/net/download.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace {

// Connections that were kept open die unnoticed when the network changes. One that has said nothing at all for so long
// is taken for such a one, and costs no attempt.
constexpr double kFirstWord = 4;

auto& all = *new std::vector<Download*>;  // never ends: downloads in static objects go late

}  // namespace

Download::Download(std::string url, Limits limits) : url_(std::move(url)), limits_(limits) {
    all.push_back(this);
    Attempt();
}

Download::~Download() { std::erase(all, this); }

void Download::Attempt() {
    if (call_) {
        Http::ForgetConnections();
        isFirstConnection_ = false;
    }
    done_ = false;
    received_ = 0;
    call_ = std::make_unique<HttpCall>(url_);
    call_->largest = limits_.bytes;
    call_->then = [this] { Take(); };
}

void Download::Take() {
    done_ = true;
    const bool isRefused = call_->Status() / 100 == 4 || call_->IsTooLarge();
    if (isRefused)
        error_ = call_->Error();
    else if (!call_->Error().empty())
        Fail(call_->Error());
    Tell();
}

void Download::Fail(std::string why) {
    silence_ = 0;
    if (retries_++ < limits_.retries) return Attempt();
    error_ = std::move(why);
    done_ = true;
    call_->then = nullptr;
}

void Download::Tell() {
    if (const auto tell = then; tell && done_) tell();
}

void Download::Wait(double seconds) {
    if (done_) return;
    silence_ = std::exchange(received_, call_->Received()) == call_->Received() ? silence_ + seconds : 0;
    if (silence_ >= limits_.silence) {
        stalls_++;
        Fail(std::string(silent));
        Tell();
    } else if (isFirstConnection_ && received_ == 0 && silence_ >= kFirstWord)
        Attempt();
}

void Download::Watch(double seconds) {
    for (Download* download : std::vector(all))
        if (std::ranges::find(all, download) != all.end())
            download->Wait(seconds);  // a `then` may end others
}
