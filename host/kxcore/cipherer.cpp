/*
 * Enciphers and deciphers bytes with AES in CBC mode through OpenSSL. Both directions go through
 * run, which differs only in the flag it gets. The 16 random bytes that aes_encrypt puts in front
 * are what aes_decrypt cuts off again as the start of the chain. The length of the key alone
 * decides between the three ciphers, and an empty result stands for failure.
 */
#include "kxcore/cipherer.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <memory>

namespace {

constexpr std::size_t kBlock = 16;

const unsigned char* data(std::string_view bytes) {
  return reinterpret_cast<const unsigned char*>(bytes.data());
}
unsigned char* data(std::string& bytes) { return reinterpret_cast<unsigned char*>(bytes.data()); }

const EVP_CIPHER* cipherFor(std::string_view key) {
  return key.size() == 16   ? EVP_aes_128_cbc()
         : key.size() == 24 ? EVP_aes_192_cbc()
         : key.size() == 32 ? EVP_aes_256_cbc()
                            : nullptr;
}

// Chained blocks, the last one filled up as usual.
std::string run(std::string_view bytes, std::string_view key, std::string_view start, int enciphers) {
  const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(),
                                                                           EVP_CIPHER_CTX_free);
  // The filling adds 1 to 16 bytes, so one block more is always enough: 20 bytes become 32, and 36
  // are reserved.
  std::string result(bytes.size() + kBlock, '\0');
  int size = 0, last = 0;
  if (!EVP_CipherInit_ex(context.get(), cipherFor(key), nullptr, data(key), data(start), enciphers) ||
      !EVP_CipherUpdate(context.get(), data(result), &size, data(bytes), static_cast<int>(bytes.size())) ||
      !EVP_CipherFinal_ex(context.get(), data(result) + size, &last))
    return {};
  result.resize(static_cast<std::size_t>(size + last));
  return result;
}

}  // namespace

// The start of the chain is new each time, and stands in front.
std::string CCipherer::aes_encrypt(std::string_view bytes, std::string_view key, CRYPTO_MODE) {
  std::string start(kBlock, '\0');
  if (!cipherFor(key) || RAND_bytes(data(start), static_cast<int>(start.size())) != 1) return {};
  const std::string result = run(bytes, key, start, 1);
  return result.empty() ? result : start + result;
}

std::string CCipherer::aes_decrypt(std::string_view bytes, std::string_view key, CRYPTO_MODE) {
  // Even an empty text is filled up to a whole block, so with the start nothing valid is shorter
  // than 32 bytes.
  if (!cipherFor(key) || bytes.size() < 2 * kBlock) return {};
  return run(bytes.substr(kBlock), key, bytes.substr(0, kBlock), 0);
}
