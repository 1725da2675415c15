// The few values that this device keeps between runs: texts, whole numbers and reals by key. What was set survives the
// end of the process, however it ends. What the file can't take, as on a full disk, holds for this run, and each later
// change tries to write it too. Until `Open` names a file all stays in memory, which is what tests want.
#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/base/outcome.h"
#include "engine/files/background_task.h"

class Preferences {
  public:
    static Preferences& Shared();

    Preferences() = default;
    Preferences(const Preferences&) = delete;
    Preferences& operator=(const Preferences&) = delete;

    // Folders on the way are made. After a failure all values can be set and read, and `Save` tries the file again.
    // A damaged file is put aside as FILE.damaged, once a new one holds those texts of `dear` keys that can still be
    // read.
    Outcome Open(const std::filesystem::path& file, const std::vector<std::string>& dear = {});
    bool WasDamaged() const;  // in this run or an earlier one, until `ForgetDamage`
    void NoteDamage();        // that only the owner of the values could see
    void ForgetDamage();

    bool Has(std::string_view key) const { return values_.contains(key); }
    // A missing value, or one of another type, reads as `otherwise`.
    std::string Text(std::string_view key, std::string_view otherwise = {}) const;
    int Int(std::string_view key, int otherwise = 0) const;
    float Float(std::string_view key, float otherwise = 0) const;

    void SetText(std::string_view key, std::string_view value);
    void SetInt(std::string_view key, int value);
    void SetFloat(std::string_view key, float value);
    // What `set` sets is written as one: all of it, or nothing.
    void SetTogether(const std::function<void()>& set);
    // For notes that come by the hundred and that nobody waits for: those that changed are written together, on another
    // thread. A process that is killed meanwhile loses them.
    void SetTextLater(std::string_view key, std::string_view value);
    // For megabytes that can be had again: where they can't be written, all stays as it was.
    Outcome StoreText(std::string_view key, std::string_view value);
    void Delete(std::string_view key);
    void DeleteAll();
    void DeleteAllBut(const std::vector<std::string>& keys);  // all at once, or nothing

    // Makes all that was set safe from a power cut as well. Fails as long as something can't be written.
    Outcome Save();

  private:
    class File;
    using Value = std::variant<std::monostate, std::string, int, double>;  // none: to be deleted
    using Values = std::map<std::string, Value, std::less<>>;

    Outcome Read();
    template <class T>
    const T* Find(std::string_view key) const;
    void Set(std::string_view key, const Value& value);
    void DeleteIf(const std::function<bool(const std::string&)>& isUnwanted);

    Values values_;
    bool isSettingTogether_ = false;
    std::shared_ptr<File> file_;
    BackgroundTask writing_;
};
