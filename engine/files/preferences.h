// The few values that this device keeps between runs: texts, whole numbers and reals by key. What was set survives
// the end of the process, however it ends. Until `Open` names a file all stays in memory, which is what tests want.
#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/outcome.h"
#include "engine/files/background_task.h"

struct sqlite3;
struct sqlite3_stmt;

class Preferences {
  public:
    static Preferences& Shared();

    Preferences();
    ~Preferences();
    Preferences(const Preferences&) = delete;
    Preferences& operator=(const Preferences&) = delete;

    // Folders on the way are made. After a failure the values stay in memory, and `Save` says so.
    Outcome Open(const std::filesystem::path& file);

    bool Has(std::string_view key) const;
    // A missing value, or one of another type, reads as `otherwise`.
    std::string Text(std::string_view key, std::string_view otherwise = {}) const;
    int Int(std::string_view key, int otherwise = 0) const;
    float Float(std::string_view key, float otherwise = 0) const;

    void SetText(std::string_view key, std::string_view value);
    void SetInt(std::string_view key, int value);
    void SetFloat(std::string_view key, float value);
    // For notes that come by the hundred and that nobody waits for: those that changed are written together, on another
    // thread. Until then they read as before, and a killed process loses them.
    void SetTextLater(std::string_view key, std::string_view value);
    void Delete(std::string_view key);
    void DeleteAll();
    void DeleteAllBut(const std::vector<std::string>& keys);  // all at once, or nothing

    // Makes all that was set safe from a power cut as well. Fails when a change since the last `Save` could not be
    // written, such as on a full disk; that value is then as it was before.
    Outcome Save();

  private:
    class Statement;
    class Later;
    Outcome Use(const std::string& file);
    void Change(Statement& statement);
    void Note(std::string_view failure);

    sqlite3* database_ = nullptr;
    std::shared_ptr<Later> later_;  // none while all is in memory
    BackgroundTask writing_;
    std::string openFailure_;
    std::string writeFailure_;
};
