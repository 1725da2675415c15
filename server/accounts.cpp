#include "server/accounts.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <utility>

#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/base/text.h"

namespace {

constexpr int64_t aDay = 24 * 60 * 60;
// For players who don't come back: the replies of so many days. They are counted in the order in which they were stored,
// since the clock may have been wrong by years, and be put right while a question stands.
constexpr int daysOfReplies = 90;

}  // namespace

// One use of a statement that is prepared once. Values are always bound, never part of the text.
class Accounts::Query {
  public:
    template <class... Values>
    Query(Accounts& accounts, const char* sql, const Values&... values) {
        auto*& prepared = accounts.statements_[sql];
        if (!prepared) {
            sqlite3_stmt* statement = nullptr;
            if (sqlite3_prepare_v2(accounts.database_, sql, -1, &statement, nullptr) != SQLITE_OK)
                Log::Error("{}: {}", sql, sqlite3_errmsg(accounts.database_));
            prepared = statement;
        }
        statement_ = static_cast<sqlite3_stmt*>(prepared);
        int place = 0;
        (Bind(++place, values), ...);
    }
    ~Query() { sqlite3_reset(statement_); }
    Query(const Query&) = delete;
    Query& operator=(const Query&) = delete;

    bool Row() { return Step() == SQLITE_ROW; }
    bool Run() { return Step() == SQLITE_DONE; }
    bool IsAtEnd() const { return result_ == SQLITE_DONE; }  // there are no more rows, for certain
    int Int(int column) { return sqlite3_column_int(statement_, column); }
    std::string Text(int column) {
        const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement_, column));
        return text ? std::string(text, static_cast<size_t>(sqlite3_column_bytes(statement_, column))) : "";
    }

  private:
    int Step() { return result_ = statement_ ? sqlite3_step(statement_) : SQLITE_ERROR; }
    void Bind(int place, int number) { sqlite3_bind_int(statement_, place, number); }
    void Bind(int place, std::string_view text) {
        sqlite3_bind_text64(statement_, place, text.data() ? text.data() : "", text.size(), SQLITE_STATIC,
                            SQLITE_UTF8);
    }

    sqlite3_stmt* statement_;
    int result_ = SQLITE_OK;
};

// SQLite gives a transaction up by itself when the disk fails; what came after that would be kept alone.
bool Accounts::Write(const char* sql, const auto&... values) {
    if (failed_) return false;
    writes_++;
    if (!std::exchange(changing_, true)) Query(*this, "BEGIN IMMEDIATE").Run();
    failed_ = sqlite3_get_autocommit(database_) || !Query(*this, sql, values...).Run();
    if (failed_) Log::Error("{}: {}", sql, sqlite3_errmsg(database_));
    return !failed_;
}

Accounts::~Accounts() {
    for (const auto& [text, statement] : statements_) sqlite3_finalize(static_cast<sqlite3_stmt*>(statement));
    sqlite3_close(database_);
    if (lock_ >= 0) close(lock_);
}

Outcome Accounts::Open(const std::filesystem::path& file) {
    std::error_code noFolder, ignored;
    std::filesystem::create_directories(file.parent_path(), noFolder);
    lock_ = open((file.string() + ".lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0644);
    if (lock_ < 0)
        return Outcome::Failed(fmt::format("cannot write to {}: {}", file.parent_path().string(),
                                           noFolder ? noFolder.message() : std::strerror(errno)));
    if (flock(lock_, LOCK_EX | LOCK_NB) != 0)
        return Outcome::Failed(file.string() + ": another server is using these accounts");
    // It holds logins and sessions. Its journal gets the same rights.
    close(open(file.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600));
    std::filesystem::permissions(
        file, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write, ignored);
    // FULL: a change that was answered survives a power cut too.
    constexpr const char* setUp =
        "PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL;"
        "CREATE TABLE IF NOT EXISTS player (id INTEGER PRIMARY KEY AUTOINCREMENT, login_id TEXT UNIQUE,"
        " device_id TEXT UNIQUE, state TEXT);"
        "CREATE TABLE IF NOT EXISTS answer (device_id TEXT, request_id TEXT, asked TEXT, reply TEXT, since TEXT,"
        " UNIQUE (device_id, request_id));"
        "CREATE TABLE IF NOT EXISTS link (link_id TEXT PRIMARY KEY, password TEXT, player INTEGER, until TEXT,"
        " tries INTEGER);";
    if (sqlite3_open(file.c_str(), &database_) != SQLITE_OK ||
        sqlite3_exec(database_, setUp, nullptr, nullptr, nullptr) != SQLITE_OK)
        return Outcome::Failed(file.string() + ": " + sqlite3_errmsg(database_));
    ListReplies();
    return {};
}

Player* Accounts::Load(int id) {
    if (const auto known = players_.find(id); known != players_.end()) return known->second.get();
    Query query(*this, "SELECT state FROM player WHERE id = ?", id);
    if (!query.Row()) return nullptr;
    auto player = std::make_unique<Player>();
    const std::vector<int> nothingStored = player->new_pages = {0};
    if (Outcome read = ReadJson(query.Text(0), *player); !read) {
        Log::Error("player {}: {}", id, read.error);
        return nullptr;
    }
    if (player->new_pages == nothingStored) player->MarkPagesByCards(design_);
    // The tables may have changed since.
    for (TrnTovCardData& card : player->tov_cards) Refresh(design_, card);
    for (TrnSceneCardData& card : player->scene_cards) Refresh(design_, card);
    return (players_[id] = std::move(player)).get();
}

const Player* Accounts::FindByLogin(std::string_view loginId) {
    const std::string key(loginId);
    if (const auto known = logins_.find(key); known != logins_.end()) return Find(known->second);
    Query query(*this, "SELECT id FROM player WHERE login_id = ?", loginId);
    if (!query.Row()) return nullptr;
    return Find(logins_[key] = query.Int(0));
}

bool Accounts::LacksLogin(std::string_view loginId) {
    return Query(*this, "SELECT 1 FROM player WHERE login_id = ?", loginId)
        .Run();  // to its end, without a row
}

bool Accounts::KnowsDevice(std::string_view deviceId) {
    return Query(*this, "SELECT 1 FROM player WHERE device_id = ?", deviceId).Row();
}

int Accounts::Create(std::string_view deviceId) {
    auto player = std::make_unique<Player>();
    player->login_id = NewGuid();
    player->device_id = deviceId;
    if (!Write("INSERT INTO player (login_id, device_id) VALUES (?, ?)", player->login_id, deviceId))
        return 0;
    const int id = player->id = static_cast<int>(sqlite3_last_insert_rowid(database_));
    players_[id] = std::move(player);
    return id;
}

bool Accounts::Save(const Player& player) {
    return Write("UPDATE player SET state = ? WHERE id = ?", WriteJson(player), player.id);
}

void Accounts::Forget(int id) { players_.erase(id); }

void Accounts::ListReplies() {
    replies_.clear();
    Query stored(*this, "SELECT device_id, request_id, since FROM answer");
    while (stored.Row())
        replies_[stored.Text(0)][stored.Text(1)] = DateTime::Parse(stored.Text(2)).value_or(DateTime());
    areRepliesListed_ = stored.IsAtEnd();
}

std::optional<Accounts::Reply> Accounts::StoredReply(std::string_view deviceId, std::string_view requestId) {
    const auto known = replies_.find(std::string(deviceId));
    const bool isListed = known != replies_.end() && known->second.contains(std::string(requestId));
    if (areRepliesListed_ && !isListed) return {};
    Query query(*this, "SELECT asked, reply FROM answer WHERE device_id = ? AND request_id = ?", deviceId,
                requestId);
    if (query.Row()) return Reply{query.Text(0), query.Text(1)};
    return query.IsAtEnd() ? std::nullopt : std::optional(Reply{.isUnread = true});
}

bool Accounts::StoreReply(std::string_view deviceId, std::string_view requestId, const Reply& reply,
                          DateTime now) {
    if (!DropOldReplies(now)) return false;
    replies_[std::string(deviceId)][std::string(requestId)] = now;
    return Write("INSERT OR REPLACE INTO answer VALUES (?, ?, ?, ?, ?)", deviceId, requestId, reply.asked,
                 reply.text, now.Text());
}

void Accounts::DropReplies(std::string_view deviceId, DateTime before) {
    std::erase_if(replies_[std::string(deviceId)],
                  [before](const auto& reply) { return reply.second < before; });
    Write("DELETE FROM answer WHERE device_id = ? AND since < ?", deviceId, before.Text());
}

bool Accounts::DropOldReplies(DateTime now) {
    if (std::abs(now.SecondsSince(lastDrop_)) < aDay) return true;
    lastDrop_ = now;
    if (!Write("DELETE FROM answer WHERE rowid <= (SELECT max(rowid) AS newest FROM answer"
               " GROUP BY substr(since, 1, 10) ORDER BY newest DESC LIMIT 1 OFFSET ?)",
               daysOfReplies))
        return false;
    ListReplies();
    return true;
}

bool Accounts::StoreLink(std::string_view linkId, std::string_view password, int player, DateTime until) {
    return Write("DELETE FROM link WHERE player = ?", player) &&
           Write("INSERT INTO link VALUES (?, ?, ?, ?, 5)", linkId, password, player, until.Text());
}

const Player* Accounts::FindByLink(std::string_view linkId, std::string_view password, DateTime now) {
    Query link(*this, "SELECT password, player, until, tries FROM link WHERE link_id = ?", linkId);
    if (!link.Row() || link.Int(3) < 1 || link.Text(2) < now.Text()) return nullptr;
    if (link.Text(0) == password) return Find(link.Int(1));
    Write("UPDATE link SET tries = tries - 1 WHERE link_id = ?", linkId);
    return nullptr;
}

bool Accounts::DeleteLink(std::string_view linkId) {
    return Write("DELETE FROM link WHERE link_id = ?", linkId);
}

bool Accounts::Commit() {
    if (!std::exchange(changing_, false)) return true;
    if (!std::exchange(failed_, false)) {
        if (Query(*this, "COMMIT").Run()) return true;
        Log::Error("accounts are not written: {}", sqlite3_errmsg(database_));
    }
    Query(*this, "ROLLBACK").Run();
    players_.clear();
    logins_.clear();
    ListReplies();
    return false;
}
