#include "engine/base/log.h"

#include <cstdio>

#include "engine/base/date_time.h"
#include "engine/base/log_listener.h"

namespace {

thread_local const LogListener::Call* listening = nullptr;

}  // namespace

LogListener::LogListener(Call hear) : hear_(std::move(hear)) { listening = &hear_; }

LogListener::~LogListener() {
    if (listening == &hear_) listening = nullptr;
}

void Log::Write(Level level, std::string_view line) {
    if (postponed) return void(postponed->emplace_back(level, line));
    if (listening) (*listening)(level, line);
    if (sink) return sink(level, line);
    static constexpr const char* marks[] = {"", "warning: ", "error: "};
    const std::string whole =
        fmt::format("{} {}{}\n", DateTime::Now().Text(), marks[static_cast<int>(level)], line);
    std::fputs(whole.c_str(), stderr);  // fmt::print would throw on a full disk
}
