// Base64 and AES with a key of 32 bytes, as servers and stored data use them.
#pragma once

#include <optional>
#include <string>
#include <string_view>

std::string Base64Encode(std::string_view bytes);
std::optional<std::string> Base64Decode(std::string_view text);  // none when it is not Base64

class Aes {
  public:
    static constexpr size_t KeySize = 32, BlockSize = 16;

    // Each block for itself; whole blocks only, and nothing is padded.
    explicit Aes(std::string_view key) : key_(key) {}
    // Chained blocks of any text, padded.
    Aes(std::string_view key, std::string_view start) : key_(key), start_(start) {}

    std::string Encrypt(std::string_view plain) const;
    // None when it can't have been made so.
    std::optional<std::string> Decrypt(std::string_view secret) const;

  private:
    std::optional<std::string> Run(std::string_view bytes, bool encrypt) const;

    std::string key_, start_;
};

// Draws key bytes from a pass phrase: PBKDF2 with HMAC-SHA1.
std::string DeriveKey(std::string_view passPhrase, std::string_view salt, int rounds, size_t size);
