// The players on disk. Players are read once and then kept in memory; what a call changed joins the open
// transaction, which `Commit` makes safe before any answer leaves. A file holds one player a row, as JSON.
#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/base/outcome.h"
#include "server/player.h"

struct sqlite3;

class Accounts {
  public:
    explicit Accounts(const Design& design) : design_(design) {}
    ~Accounts();
    Accounts(const Accounts&) = delete;
    Accounts& operator=(const Accounts&) = delete;

    // Fails while another server has the file: each would write its own memory over the other's changes.
    Outcome Open(const std::filesystem::path& file);

    const Player* Find(int id) { return Load(id); }
    const Player* FindByLogin(std::string_view loginId);
    bool LacksLogin(std::string_view loginId);  // for certain: not where he only can't be read
    bool KnowsDevice(std::string_view deviceId);
    int Create(std::string_view deviceId);  // the new player's id, or 0 when it cannot be written

    // What becomes of him is lost unless it is saved; endpoints have `Call::Change`.
    Player* Change(int id) { return Load(id); }
    bool Save(const Player& player);
    void Forget(int id);  // drops unsaved changes

    // An answer that may be asked for again, under the id of its request, however long the player lets the question about
    // it stand: until his next login, which ends the session that asked.
    struct Reply {
        std::string asked;  // tells the request from any other with that id
        std::string text;
        bool isUnread = false;  // whether there is one can't be told while the file fails
    };
    std::optional<Reply> StoredReply(std::string_view deviceId, std::string_view requestId);
    bool StoreReply(std::string_view deviceId, std::string_view requestId, const Reply& reply, DateTime now);
    void DropReplies(std::string_view deviceId, DateTime before);  // when he logs in

    // A code with which an account can be taken to another device. It is gone after its time, its use, or five
    // wrong passwords.
    bool StoreLink(std::string_view linkId, std::string_view password, int player, DateTime until);
    const Player* FindByLink(std::string_view linkId, std::string_view password, DateTime now);
    bool DeleteLink(std::string_view linkId);

    // All since the last one is kept, or nothing: after a write that failed it fails too.
    bool Commit();
    int64_t Writes() const { return writes_; }  // since the server started

    std::unordered_map<int, DateTime> lastHeard;  // from each player since the server started

  private:
    class Query;
    Player* Load(int id);  // from memory, or else from the file
    bool Write(const char* sql, const auto&... values);
    void ListReplies();  // while the file fails, each is looked for there
    bool DropOldReplies(DateTime now);

    const Design& design_;
    int lock_ = -1;
    sqlite3* database_ = nullptr;
    bool changing_ = false, failed_ = false;
    int64_t writes_ = 0;
    std::unordered_map<int, std::unique_ptr<Player>> players_;
    std::unordered_map<std::string, int> logins_;
    // Since when which requests of a device have a stored reply: most have none, and ask the file nothing.
    std::unordered_map<std::string, std::unordered_map<std::string, DateTime>> replies_;
    bool areRepliesListed_ = false;
    DateTime lastDrop_;
    std::unordered_map<const char*, void*> statements_;  // by their text, which is always a literal
};
