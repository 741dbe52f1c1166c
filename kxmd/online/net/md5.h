#pragma once

#include <cstdint>
#include <string>

// The digest of RFC 1321 over a sequence of bytes.
class Md5Context {
 public:
  void update(const void* bytes, std::uint32_t length);
  void finalize();
  // In lower-case hexadecimal digits; empty before it is final.
  std::string hexDigest() const;

 private:
  void transform(const std::uint8_t* block);

  bool finalized_ = false;
  std::uint8_t buffer_[64] = {};
  std::uint32_t count_[2] = {};  // of bits, the low word first
  std::uint32_t state_[4] = {0x67452301, 0xEFCDAB89, 0x98BADCFE, 0x10325476};
  std::uint8_t digest_[16] = {};
};

// Of a whole text in UTF-8.
std::string md5Of(const std::string& bytes);
