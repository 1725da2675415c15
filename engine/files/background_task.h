// Work that is done on another thread, with its result handed over on the game's thread.
#pragma once

#include <functional>
#include <memory>

// Whoever wants the result keeps the task; when the task goes, `then` is dropped. `work` may still be running at that
// time, so it must hold all that it touches.
class BackgroundTask {
  public:
    BackgroundTask() = default;
    explicit BackgroundTask(std::function<void()> work, std::function<void()> then = {});
    BackgroundTask(BackgroundTask&&) noexcept = default;
    BackgroundTask& operator=(BackgroundTask&& other) noexcept;
    ~BackgroundTask();

    bool IsDone() const;

    // Runs the `then` of all work that has been done; at least once a frame.
    static void Deliver();
    static bool IsAnyUnderWay();
    // Waits for the work that runs; more begins only once somebody asks again. A program that ends does so first, for work
    // may use what goes at the end.
    static void Rest();

  private:
    struct Job;
    class Crew;
    std::shared_ptr<Job> job_;
};
