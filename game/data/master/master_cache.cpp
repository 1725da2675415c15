#include "game/data/master/master_cache.h"

#include "engine/base/json.h"
#include "engine/files/preferences.h"
#include "game/data/encrypted_player_prefs.h"
#include "game/data/game_settings.h"
#include "game/data/player_prefs_data.h"

namespace {

MasterTables found;

}  // namespace

int MasterCache::Revision() {
    found = {};
    if (GameSettings::_connectTarget == GameSettings::Local) EncryptedPlayerPrefs::DeleteKey(Key);
    const std::string json = EncryptedPlayerPrefs::LoadString(Key);
    if (json.empty()) return 0;
    if (Outcome read = ReadJson(json, found); read) return PlayerPrefsData::MasterVersion;

    // Half a cache would hide what is missing from it for good.
    Log::Warning("The stored design tables are dropped");
    found = {};
    EncryptedPlayerPrefs::DeleteKey(Key);
    PlayerPrefsData::MasterVersion = 0;
    return 0;
}

MasterTables MasterCache::Take() { return std::exchange(found, {}); }

void MasterCache::Save(std::string_view encrypted, int revision) {
    Preferences::Shared().SetText(EncryptedPlayerPrefs::Encrypt(Key), encrypted);
    if (Preferences::Shared().Save()) PlayerPrefsData::MasterVersion = revision;
}
