#pragma once

#include <string>
#include <string_view>

class CCipherer {
 public:
  enum CRYPTO_MODE { kChained = 0 };

  // The key has 16, 24 or 32 bytes; with any other the result is empty.
  static std::string aes_encrypt(std::string_view bytes, std::string_view key, CRYPTO_MODE mode);
  // Empty also when the bytes were not enciphered with the key.
  static std::string aes_decrypt(std::string_view bytes, std::string_view key, CRYPTO_MODE mode);
};
