// A message broker inside this program, for tests: `Line::Open` reaches it by its `Url`. It has sessions, retained
// messages and delayed wills like a real one, but no rights, and no clock other than the latest `now` that a line has polled with.
// So a line that nobody polls is a frozen program, and one that is destroyed unclosed a killed one. One thread only.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/net/line.h"

class MemoryBroker {
  public:
    static constexpr std::string_view scheme = "memory://";

    MemoryBroker();
    ~MemoryBroker();

    const std::string& Url() const { return url_; }

    // Who may log in, and stay; everybody until this is called.
    void Admit(std::function<bool(const std::string& user, const std::string& password)> admits);
    // Stopping drops every line and forgets sessions, wills and retained messages.
    void SetRunning(bool isRunning);
    // While a user is cut off, nothing passes to or from his lines, and he gets no new one.
    void CutOff(const std::string& user, bool isCutOff = true);

  private:
    friend class Line;
    struct State;
    class MemoryLine;
    static std::unique_ptr<Line> Open(LineOptions options);

    std::shared_ptr<State> state_;
    std::string url_;
};
