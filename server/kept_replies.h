// Makes sure that an order acts only once. Its reply, or its refusal, is stored under the order's id, and a repeated
// order gets the same again, even days later.
//
// The player's next login deletes the replies. Their session has then ended, so those orders are refused anyway. Two
// kinds of ids are kept for good, as "spent": those of orders that need no session, such as logins, and those that a
// client gave up.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/base/date_time.h"
#include "engine/files/sqlite.h"
#include "game/api/error.h"

class KeptReplies {
  public:
    // Older servers stored an empty reply for an order that was given up, which must never act. Only they use the column
    // `asked`.
    static constexpr const char* Table =
        "CREATE TABLE IF NOT EXISTS answer (device_id TEXT, request_id TEXT, asked TEXT, reply TEXT, since TEXT,"
        " UNIQUE (device_id, request_id));"
        "CREATE TABLE IF NOT EXISTS spent (request_id TEXT PRIMARY KEY) WITHOUT ROWID;";

    explicit KeptReplies(Sqlite& file) : file_(file) {}

    struct Order {
        std::string_view id, deviceId;
        bool needsSession = true;
    };
    // Calls `act`, which writes `reply`, and stores that reply. If the order has acted before, `reply` is what was stored
    // then. If this returns an error, there is no reply; if the error came from `act`, the order may still act later.
    Error::CodeType Once(const Order& order, DateTime now, std::string& reply,
                         const std::function<Error::CodeType()>& act);

    // Takes the ids, separated by commas, of requests that the client has given up. If one of them hasn't acted yet, it
    // never will. False if the list or an id is too long, or if the file can't be written.
    bool GiveUp(std::string_view ids);

    void Drop(std::string_view deviceId);  // at a login

  private:
    bool Spend(std::string_view id);

    Sqlite& file_;
};
