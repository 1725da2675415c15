#include "engine/net/download.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace {

// When a download has given up in spite of its pauses, the hundreds that may wait behind it fail at once: until something
// comes, or none has failed for some seconds.
constexpr double outageSeconds = 3;
double outageLeft = 0;

constexpr double patientPause = 3;

auto& all = *new std::vector<Download*>;  // never ends: downloads in static objects go late

}  // namespace

Download::Download(std::string url, Limits limits, HttpHeaders headers)
    : url_(std::move(url)), limits_(limits), headers_(std::move(headers)) {
    all.push_back(this);
    Attempt();
}

Download::~Download() { std::erase(all, this); }

void Download::Attempt() {
    done_ = false;
    received_ = 0;
    call_ = std::make_unique<HttpCall>(url_, headers_);
    call_->largest = limits_.bytes;
    call_->then = [this] { Take(); };
}

// The server may only have been slow. From the first byte on there is one call alone.
void Download::Choose() {
    if (first_ && first_->Received() > 0) call_ = std::move(first_);
    if (call_->Received() > 0) first_.reset();
}

void Download::Take() {
    if (first_ && call_->IsDone() && !call_->Error().empty()) call_ = std::move(first_);  // it may do better
    Choose();
    if (!call_->IsDone()) return;
    first_.reset();
    if (IsRefused() || call_->Error().empty()) {
        done_ = true;
        error_ = call_->Error();
        outageLeft = 0;
    } else if (patience_ > 0) {
        silence_ = 0;
        patience_ -= pause_ = patientPause;
    } else {
        Fail(call_->Error(), outageLeft > 0 ? 0 : std::min<double>(retries_ * retries_, longestPause));
        if (done_) outageLeft = outageSeconds;
    }
    Tell();
}

void Download::Fail(std::string why, double pause) {
    silence_ = 0;
    first_.reset();
    call_->then = nullptr;
    done_ = retries_++ >= limits_.retries;
    if (done_)
        error_ = std::move(why);
    else if (pause > 0)
        pause_ = pause;
    else
        Attempt();
}

void Download::Tell() {
    if (const auto tell = then; tell && done_) tell();
}

void Download::Wait(double seconds) {
    if (done_) return;
    if (pause_ > 0) {
        pause_ -= seconds;
        if (pause_ <= 0) Attempt();
        return;
    }
    Choose();
    silence_ = std::exchange(received_, call_->Received()) == call_->Received() ? silence_ + seconds : 0;
    if (silence_ >= limits_.silence) {
        stalls_++;
        call_->ForgetConnections();
        Fail(std::string(silent));
        Tell();
    } else if (!hasAskedTwice_ && call_->SeemsDead(silence_)) {
        hasAskedTwice_ = true;
        call_->ForgetConnections();
        first_ = std::move(call_);
        Attempt();  // and it counts as none
    }
}

void Download::Watch(double seconds) {
    outageLeft -= seconds;
    for (Download* download : std::vector(all))
        if (std::ranges::find(all, download) != all.end())
            download->Wait(seconds);  // a `then` may end others
}
