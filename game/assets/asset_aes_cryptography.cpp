#include "game/assets/asset_aes_cryptography.h"

#include "engine/base/rijndael.h"
#include "game/data/game_settings.h"

std::string AssetAesCryptography::Decrypt(std::string_view binData) {
    return Rijndael(GameSettings::AssetKey, GameSettings::AssetVector).Decrypt(binData);
}

std::string AssetAesCryptography::Encrypt(std::string_view binData) {
    return Rijndael(GameSettings::AssetKey, GameSettings::AssetVector).Encrypt(binData);
}
