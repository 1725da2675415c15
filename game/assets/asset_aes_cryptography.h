// The cipher of the resource server's pictures and texts, with the keys of this build. May be used on any thread.
#pragma once

#include <string>
#include <string_view>

struct AssetAesCryptography {
    // As long as what was encrypted, rounded up: zeros fill the last block and stay.
    static std::string Decrypt(std::string_view binData);
    static std::string Encrypt(std::string_view binData);
};
