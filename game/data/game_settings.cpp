#include "game/data/game_settings.h"

#include <cstdlib>

#include "engine/base/cipher.h"

namespace {

std::string Environment(const char* name, const char* otherwise = "") {
    const char* value = std::getenv(name);
    return value ? value : otherwise;
}

// The desktop's usual place for what a program keeps.
std::filesystem::path UsualDataFolder() {
    const std::filesystem::path shared = Environment("XDG_DATA_HOME");
    if (shared.is_absolute()) return shared / "velk";
    return std::filesystem::path(Environment("HOME", ".")) / ".local/share/velk";
}

}  // namespace

Outcome GameSettings::ReadEnvironment() {
    std::string& host = HostUrls[_connectTarget] = Environment("VELK_HOST_URL", "http://127.0.0.1:8640/");
    if (!host.ends_with('/')) host += '/';
    PreferencesPassPhrase = Environment("VELK_PREFERENCES_PASS_PHRASE");
    PreferencesSalt = Environment("VELK_PREFERENCES_SALT");
    AssetKey = Environment("VELK_ASSET_KEY");
    AssetVector = Environment("VELK_ASSET_VECTOR");
    SupportAddress = Environment("VELK_SUPPORT_ADDRESS");
    DataFolder = Environment("VELK_DATA_FOLDER");
    if (DataFolder.empty()) DataFolder = UsualDataFolder();
    PayloadKey = Environment("VELK_PAYLOAD_KEY");
    CONNECT_ENCRYPTION = !PayloadKey.empty();
    if (CONNECT_ENCRYPTION && PayloadKey.size() != Aes::KeySize)
        return Outcome::Failed("VELK_PAYLOAD_KEY is not 32 characters long");
    return {};
}

std::string GameSettings::GetHostUrl() {
    const auto target = static_cast<size_t>(_connectTarget);
    return target < HostUrls.size() ? HostUrls[target] : "";
}
