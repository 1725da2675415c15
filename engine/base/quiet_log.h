// For tests that cause errors on purpose: while this exists, nothing is written to the log, not even errors.
#pragma once

#include "engine/base/log.h"

class QuietLog {
  public:
    QuietLog() : sink_(std::exchange(Log::sink, [](Log::Level, std::string_view) {})) {}
    ~QuietLog() { Log::sink = std::move(sink_); }
    QuietLog(const QuietLog&) = delete;
    QuietLog& operator=(const QuietLog&) = delete;

  private:
    std::function<void(Log::Level, std::string_view)> sink_;
};
