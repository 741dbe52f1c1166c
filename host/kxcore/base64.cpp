/*
 * Codes base64 in one go with OpenSSL's block functions, which work in groups of 3 bytes and 4
 * characters.
 */
#include "kxcore/base64.h"

#include <openssl/evp.h>

std::string CBase64Coder::encode(std::string_view bytes) {
  // Part groups count as whole ones: 4 bytes give 8 characters. The closing zero that OpenSSL adds
  // falls on the string's own.
  std::string text((bytes.size() + 2) / 3 * 4, '\0');
  EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                  reinterpret_cast<const unsigned char*>(bytes.data()), static_cast<int>(bytes.size()));
  return text;
}

std::string CBase64Coder::decodeEx(std::string_view text) {
  const std::size_t padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
  if (text.empty() || text.size() % 4 != 0) return {};
  std::string bytes(text.size() / 4 * 3, '\0');
  const int size =
      EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()),
                      reinterpret_cast<const unsigned char*>(text.data()), static_cast<int>(text.size()));
  // OpenSSL counts padding as zero bytes, so TQ== gives 3, of which 1 is kept. Its negative result
  // for unreadable text becomes an empty string.
  bytes.resize(size < 0 ? 0 : static_cast<std::size_t>(size) - padding);
  return bytes;
}
