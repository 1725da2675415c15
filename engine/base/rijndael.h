// Rijndael with blocks and keys of 256 bits, which no library has: the cipher of the pictures and texts on resource
// servers. (Aes, with its blocks of 128 bits, is another cipher.) Blocks are chained, and the last one is filled up
// with zeros, which stay after decryption.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

class Rijndael {
  public:
    static constexpr size_t BlockSize = 32, KeySize = 32;

    // Both have 32 bytes; what is missing counts as zeros.
    Rijndael(std::string_view key, std::string_view start);

    std::string Encrypt(std::string_view plain) const;
    std::string Decrypt(std::string_view secret) const;  // bytes behind the last whole block are dropped

  private:
    using Block = std::array<uint32_t, 8>;
    static constexpr int rounds = 14;
    using Keys = std::array<Block, rounds + 1>;

    static Block Load(const char* bytes);
    static void Store(const Block& block, char* bytes);
    template <bool encrypts>
    static void Transform(Block& block, const Keys& keys);

    Keys encryptKeys_, decryptKeys_;
    Block start_;
};
