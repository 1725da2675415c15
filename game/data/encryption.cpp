#include "game/data/encryption.h"

#include "game/data/game_settings.h"

static Aes AssetCipher() {
    return Encryption::GenerateKeyFromPassword(GameSettings::AssetKey, GameSettings::AssetVector);
}

std::string Encryption::EncryptString(std::string_view text) {
    return Base64Encode(AssetCipher().Encrypt(text));
}

std::optional<std::string> Encryption::DecryptString(std::string_view text) {
    const std::optional<std::string> secret = Base64Decode(text);
    return secret ? AssetCipher().Decrypt(*secret) : std::nullopt;
}

Aes Encryption::GenerateKeyFromPassword(std::string_view passPhrase, std::string_view salt) {
    constexpr int rounds = 1000;
    const std::string derived = DeriveKey(passPhrase, salt, rounds, Aes::KeySize + Aes::BlockSize);
    return Aes(derived.substr(0, Aes::KeySize), derived.substr(Aes::KeySize));
}
