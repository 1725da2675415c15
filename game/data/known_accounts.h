// The accounts that this device has had. None is thrown away: a server may only have mislaid it. First comes the one that
// the player has chosen last, also while he plays another because the server doesn't know that one.
//
// They stand in the preferences, and in a small file of their own too, which outlives damage to those.
#pragma once

#include <filesystem>
#include <vector>

#include "engine/base/fields.h"

// Whoever has both keys plays the account.
struct AccountKeys : Record {
    FIELDS(AccountKeys, Record,
        (std::string, device_id)
        (std::string, login_id))
    bool operator==(const AccountKeys& other) const {
        return device_id == other.device_id && login_id == other.login_id;
    }
};

struct KnownAccounts {
    // Once the preferences are open. True when those had lost the account. It is back, unless the file is damaged too.
    static bool Open(const std::filesystem::path& file);

    static std::vector<AccountKeys> All();
    static std::vector<AccountKeys> ToTry();  // less those that the player has declined since the game began
    // Whether another game on this device has brought one since. That is then the first.
    static bool LookAgain();
    static void Choose(const AccountKeys& account);   // it is new here, or moved here
    static void Play(const AccountKeys& account);     // the first that the server knows
    static void Decline(const AccountKeys& account);  // any other is tried before it
    static bool IsInUse(const AccountKeys& account);
    static void DeleteFile();  // with the preferences, by a developer
};
