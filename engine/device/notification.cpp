#include "engine/device/notification.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <optional>

#include "engine/base/log.h"

namespace {

using Clock = std::chrono::system_clock;  // time goes on while the device sleeps

struct Note {
    std::string title, text;
    Clock::time_point due;
};
std::optional<Note> pending;
pid_t messenger = 0;

void Show(const Note& note) {
    const char* arguments[] = {"notify-send", "--", note.title.c_str(), note.text.c_str(), nullptr};
    if (posix_spawnp(&messenger, arguments[0], nullptr, nullptr, const_cast<char**>(arguments), environ) == 0)
        return;
    messenger = 0;
    Log::Info("{}: {}", note.title, note.text);
}

}  // namespace

void Notification::Schedule(const std::string& title, const std::string& text, double seconds) {
    const auto delay = std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(seconds));
    pending = Note{title, text, Clock::now() + delay};
}

void Notification::Cancel() { pending.reset(); }

void Notification::Poll() {
    if (messenger && waitpid(messenger, nullptr, WNOHANG) != 0) messenger = 0;
    if (!pending || messenger || Clock::now() < pending->due) return;
    Show(*pending);
    pending.reset();
}
