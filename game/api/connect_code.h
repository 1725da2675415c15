// How requests and replies travel while payloads are encrypted: padded, AES block by block under the payload key that
// client and server share, then Base64.
#pragma once

#include "engine/base/cipher.h"

class ConnectCode {
  public:
    explicit ConnectCode(std::string_view payloadKey) : cipher_(payloadKey) {}

    std::string Encode(std::string_view plain) const;
    std::optional<std::string> Decode(std::string_view encoded) const;  // none when it is no such text

  private:
    Aes cipher_;
};
