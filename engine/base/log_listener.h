// While a LogListener exists, it receives all lines that the thread which created it writes to the log. They still go
// to the log as well. Use one at a time per thread: a newer one replaces the older for good.
#pragma once

#include "engine/base/log.h"

class LogListener {
  public:
    using Call = std::function<void(Log::Level, std::string_view)>;

    explicit LogListener(Call hear);
    ~LogListener();
    LogListener(const LogListener&) = delete;
    LogListener& operator=(const LogListener&) = delete;

  private:
    Call hear_;
};
