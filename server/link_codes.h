// The codes with which an account can be taken to another device. A player has one at most. It is gone after its time, its
// use, or five wrong passwords.
#pragma once

#include <string_view>

#include "engine/base/date_time.h"
#include "engine/files/sqlite.h"

class LinkCodes {
  public:
    static constexpr const char* Table =
        "CREATE TABLE IF NOT EXISTS link (link_id TEXT PRIMARY KEY, password TEXT, player INTEGER, until TEXT,"
        " tries INTEGER);";

    explicit LinkCodes(Sqlite& file) : file_(file) {}

    // Both in capital letters and digits.
    bool Store(std::string_view linkId, std::string_view password, int player, DateTime until);
    // Both as somebody has typed them: in small or wide letters, and with blanks. 0 without such a code.
    int PlayerOf(std::string_view linkId, std::string_view password, DateTime now);
    bool DeleteOf(int player);

  private:
    Sqlite& file_;
};
