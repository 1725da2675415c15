// Hears the lines that its own thread writes to the log, for as long as it lives; they still go where they went. Of
// several listeners only the newest hears.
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
