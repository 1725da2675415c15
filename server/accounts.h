// The players on disk, and what must change with them. Players are read once and then kept in memory; what a call changed
// joins the open change of the file, which `Commit` makes safe before any answer leaves. A file holds one player a row, as
// JSON.
#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

#include "server/kept_replies.h"
#include "server/link_codes.h"
#include "server/player.h"

class Accounts {
  public:
    explicit Accounts(const Design& design) : design_(design) {}
    ~Accounts();
    Accounts(const Accounts&) = delete;
    Accounts& operator=(const Accounts&) = delete;

    // Fails while another server has the file: each would write its own memory over the other's changes. One that is
    // damaged, or has lost its players, is refused and left as it is.
    Outcome Open(const std::filesystem::path& file);
    int Count();

    const Player* Find(int id) { return Load(id); }
    const Player* FindByLogin(std::string_view loginId);
    bool LacksLogin(std::string_view loginId);  // for certain: not where he only can't be read
    bool KnowsDevice(std::string_view deviceId);
    int Create(std::string_view deviceId);  // the new player's id, or 0 when it cannot be written

    // What becomes of him is lost unless it is saved; endpoints have `Call::Change`.
    Player* Change(int id) { return Load(id); }
    bool Save(const Player& player);
    void Forget(int id);  // drops unsaved changes

    // All since the last one is kept, or nothing: after a write that failed it fails too.
    bool Commit();

    KeptReplies replies{file_};
    LinkCodes links{file_};
    std::unordered_map<int, DateTime> lastHeard;  // from each player since the server started

  private:
    Player* Load(int id);  // from memory, or else from the file

    const Design& design_;
    int lock_ = -1;
    Sqlite file_;
    std::unordered_map<int, std::unique_ptr<Player>> players_;
    std::unordered_map<std::string, int> logins_;
};
