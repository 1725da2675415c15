// The message broker that carries the rooms: a mosquitto of the server's own, on a free port of this machine. It cannot
// outlive the thread that started it.
#pragma once

#include <sys/types.h>

#include <chrono>
#include <filesystem>
#include <string>
#include <string_view>

#include "engine/base/outcome.h"

class Broker {
  public:
    Broker() = default;
    ~Broker();
    Broker(const Broker&) = delete;
    Broker& operator=(const Broker&) = delete;

    // Its files go into the folder, which only this user can read.
    Outcome Start(const std::filesystem::path& folder, std::string_view logins, std::string_view rights);
    // Starts it again on the same port if it has ended, once a second at most.
    void Watch();

    // Replaces who may log in, as lines of `Login`, and what each may do, in the form of mosquitto's `acl_file`. It holds
    // when this returns. Who is no longer listed is thrown out.
    Outcome Allow(std::string_view logins, std::string_view rights);
    static std::string Login(std::string_view name, std::string_view secret);  // a long, random one

    int Port() const { return port_; }
    pid_t Process() const { return process_; }

  private:
    void Launch();
    bool IsRunning();
    bool AwaitListening();
    void End();

    std::filesystem::path folder_;
    int openings_ = -1;  // tells when one of its files is opened
    int port_ = 0;
    pid_t process_ = 0;
    std::chrono::steady_clock::time_point nextLaunch_{};
};
