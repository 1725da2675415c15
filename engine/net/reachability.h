// Whether a server can be reached at all: this device itself always, others while any network is up.
#pragma once

#include <optional>
#include <string>

class Reachability {
  public:
    static inline std::optional<bool> assumed;  // tests and developers set it in place of looking

    static bool Of(const std::string& url);
};
