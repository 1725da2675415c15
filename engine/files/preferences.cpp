#include "engine/files/preferences.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>
#include <map>
#include <mutex>
#include <utility>

#include "engine/base/json.h"
#include "engine/base/log.h"

class Preferences::Statement {
  public:
    Statement(sqlite3* database, const char* sql, std::string_view key = {}) {
        sqlite3_prepare_v2(database, sql, -1, &statement_, nullptr);
        if (sqlite3_bind_parameter_count(statement_) > 0) Bind(1, key);
    }
    ~Statement() { sqlite3_finalize(statement_); }
    Statement(const Statement&) = delete;
    Statement& operator=(const Statement&) = delete;

    void Bind(int place, std::string_view text) {
        // A null pointer would bind NULL in place of the empty text.
        sqlite3_bind_text64(statement_, place, text.data() ? text.data() : "", text.size(), SQLITE_STATIC,
                            SQLITE_UTF8);
    }
    void Bind(int place, int number) { sqlite3_bind_int(statement_, place, number); }
    void Bind(int place, float number) { sqlite3_bind_double(statement_, place, number); }

    int Step() { return statement_ ? sqlite3_step(statement_) : SQLITE_ERROR; }
    bool Finds(int type) { return Step() == SQLITE_ROW && sqlite3_column_type(statement_, 0) == type; }
    sqlite3_stmt* Row() { return statement_; }

  private:
    sqlite3_stmt* statement_ = nullptr;
};

namespace {

constexpr int kBusyMilliseconds = 2000;
constexpr const char* kRead = "SELECT value FROM preferences WHERE key = ?";
constexpr const char* kWrite = "INSERT OR REPLACE INTO preferences VALUES (?, ?)";

// SQLite gives its side files the rights of the main file.
Outcome MakeReadableByUserOnly(const std::string& file) {
    const int descriptor = open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (descriptor < 0) return Outcome::Failed(std::strerror(errno));
    const bool done = fchmod(descriptor, 0600) == 0;
    const int why = errno;
    close(descriptor);
    return done ? Outcome{} : Outcome::Failed(std::strerror(why));
}

}  // namespace

// Writes through a connection of its own, so that those who read never wait for it.
class Preferences::Later {
  public:
    explicit Later(std::string file) : file_(std::move(file)) {}

    void Add(std::string_view key, std::string_view value) {
        const std::lock_guard lock(notesMutex_);
        notes_[std::string(key)] = value;
    }
    bool Has(std::string_view key) {
        const std::lock_guard lock(notesMutex_);
        return notes_.contains(key);
    }

    // On any thread; all that was added before has been dealt with when it returns.
    void Write() {
        const std::lock_guard lock(writeMutex_);
        const auto notes = Take();
        if (notes.empty()) return;
        sqlite3* database = nullptr;
        sqlite3_open_v2(file_.c_str(), &database, SQLITE_OPEN_READWRITE, nullptr);
        sqlite3_busy_timeout(database, kBusyMilliseconds);
        const auto run = [&](const char* sql) {
            return sqlite3_exec(database, sql, nullptr, nullptr, nullptr) == SQLITE_OK;
        };
        bool done = run("PRAGMA synchronous = NORMAL; BEGIN IMMEDIATE");
        for (const auto& [key, value] : notes) {
            Statement write(database, kWrite, key);
            write.Bind(2, value);
            done = done && write.Step() == SQLITE_DONE;
        }
        if (!done || !run("COMMIT")) Log::Error("Preferences are not written: {}", sqlite3_errmsg(database));
        sqlite3_close(database);
    }

  private:
    using Notes = std::map<std::string, std::string, std::less<>>;
    Notes Take() {
        const std::lock_guard lock(notesMutex_);
        return std::exchange(notes_, {});
    }

    const std::string file_;
    std::mutex notesMutex_, writeMutex_;
    Notes notes_;
};

Preferences& Preferences::Shared() {
    static Preferences shared;
    return shared;
}

Preferences::Preferences() { Note(Use(":memory:").error); }

Preferences::~Preferences() {
    if (later_) later_->Write();
    sqlite3_close(database_);
}

Outcome Preferences::Open(const std::filesystem::path& file) {
    std::error_code ignored;  // a folder that is missing shows when the file is made
    std::filesystem::create_directories(file.parent_path(), ignored);
    Outcome opened = MakeReadableByUserOnly(file);
    if (later_) later_->Write();
    if (opened) opened = Use(file);
    if (opened) later_ = std::make_shared<Later>(file);
    openFailure_ =
        opened ? "" : fmt::format("cannot open the preferences {}: {}", file.string(), opened.error);
    return {openFailure_};
}

Outcome Preferences::Use(const std::string& file) {
    sqlite3* database = nullptr;
    int result = sqlite3_open(file.c_str(), &database);
    if (result == SQLITE_OK) {
        sqlite3_busy_timeout(database, kBusyMilliseconds);
        // With a write-ahead log each change is one short append that a killed process has already handed over.
        // Large pages take texts of some megabytes in half the time.
        result =
            sqlite3_exec(database,
                         "PRAGMA page_size = 32768; PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;"
                         "CREATE TABLE IF NOT EXISTS preferences (key TEXT PRIMARY KEY, value)",
                         nullptr, nullptr, nullptr);
    }
    if (result != SQLITE_OK) {
        const std::string why = sqlite3_errmsg(database);
        sqlite3_close(database);
        return Outcome::Failed(why);
    }
    sqlite3_close(database_);
    database_ = database;
    return {};
}

bool Preferences::Has(std::string_view key) const {
    return Statement(database_, kRead, key).Step() == SQLITE_ROW;
}

std::string Preferences::Text(std::string_view key, std::string_view otherwise) const {
    Statement read(database_, kRead, key);
    if (!read.Finds(SQLITE_TEXT)) return std::string(otherwise);
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(read.Row(), 0));
    return {text, static_cast<size_t>(sqlite3_column_bytes(read.Row(), 0))};
}

int Preferences::Int(std::string_view key, int otherwise) const {
    Statement read(database_, kRead, key);
    return read.Finds(SQLITE_INTEGER) ? sqlite3_column_int(read.Row(), 0) : otherwise;
}

float Preferences::Float(std::string_view key, float otherwise) const {
    Statement read(database_, kRead, key);
    return read.Finds(SQLITE_FLOAT) ? static_cast<float>(sqlite3_column_double(read.Row(), 0)) : otherwise;
}

void Preferences::SetText(std::string_view key, std::string_view value) {
    Statement write(database_, kWrite, key);
    write.Bind(2, value);
    Change(write);
}

void Preferences::SetInt(std::string_view key, int value) {
    Statement write(database_, kWrite, key);
    write.Bind(2, value);
    Change(write);
}

void Preferences::SetFloat(std::string_view key, float value) {
    Statement write(database_, kWrite, key);
    write.Bind(2, value);
    Change(write);
}

void Preferences::SetTextLater(std::string_view key, std::string_view value) {
    if (Has(key) && Text(key) == value && !(later_ && later_->Has(key))) return;
    if (!later_) return SetText(key, value);
    later_->Add(key, value);
    writing_ = BackgroundTask([later = later_] { later->Write(); });  // in place of one that has not begun
}

void Preferences::Delete(std::string_view key) {
    Statement remove(database_, "DELETE FROM preferences WHERE key = ?", key);
    Change(remove);
}

void Preferences::DeleteAll() {
    Statement remove(database_, "DELETE FROM preferences");
    Change(remove);
}

void Preferences::DeleteAllBut(const std::vector<std::string>& keys) {
    const std::string list = WriteJson(keys);
    Statement remove(database_, "DELETE FROM preferences WHERE key NOT IN (SELECT value FROM json_each(?))",
                     list);
    Change(remove);
}

Outcome Preferences::Save() {
    if (!openFailure_.empty()) return Outcome::Failed(openFailure_);
    if (later_) later_->Write();
    if (sqlite3_wal_checkpoint_v2(database_, nullptr, SQLITE_CHECKPOINT_FULL, nullptr, nullptr) != SQLITE_OK)
        Note(sqlite3_errmsg(database_));
    return {std::exchange(writeFailure_, {})};
}

void Preferences::Change(Statement& statement) {
    if (later_) later_->Write();  // changes keep their order
    if (statement.Step() != SQLITE_DONE) Note(sqlite3_errmsg(database_));
}

void Preferences::Note(std::string_view failure) {
    if (failure.empty()) return;
    Log::Error("Preferences are not written: {}", failure);
    if (writeFailure_.empty()) writeFailure_ = failure;
}
