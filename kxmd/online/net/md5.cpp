#include "online/net/md5.h"

#include <algorithm>
#include <bit>
#include <cstring>

namespace {

// The integer part of 2^32 * |sin(i + 1)|.
constexpr std::uint32_t kSines[64] = {
    0xD76AA478, 0xE8C7B756, 0x242070DB, 0xC1BDCEEE, 0xF57C0FAF, 0x4787C62A, 0xA8304613, 0xFD469501,
    0x698098D8, 0x8B44F7AF, 0xFFFF5BB1, 0x895CD7BE, 0x6B901122, 0xFD987193, 0xA679438E, 0x49B40821,
    0xF61E2562, 0xC040B340, 0x265E5A51, 0xE9B6C7AA, 0xD62F105D, 0x02441453, 0xD8A1E681, 0xE7D3FBC8,
    0x21E1CDE6, 0xC33707D6, 0xF4D50D87, 0x455A14ED, 0xA9E3E905, 0xFCEFA3F8, 0x676F02D9, 0x8D2A4C8A,
    0xFFFA3942, 0x8771F681, 0x6D9D6122, 0xFDE5380C, 0xA4BEEA44, 0x4BDECFA9, 0xF6BB4B60, 0xBEBFBC70,
    0x289B7EC6, 0xEAA127FA, 0xD4EF3085, 0x04881D05, 0xD9D4D039, 0xE6DB99E5, 0x1FA27CF8, 0xC4AC5665,
    0xF4292244, 0x432AFF97, 0xAB9423A7, 0xFC93A039, 0x655B59C3, 0x8F0CCC92, 0xFFEFF47D, 0x85845DD1,
    0x6FA87E4F, 0xFE2CE6E0, 0xA3014314, 0x4E0811A1, 0xF7537E82, 0xBD3AF235, 0x2AD7D2BB, 0xEB86D391};

constexpr int kShifts[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};

void writeWord(std::uint32_t word, std::uint8_t* to) {
  for (int i = 0; i < 4; ++i) to[i] = static_cast<std::uint8_t>(word >> (8 * i));
}

std::uint32_t readWord(const std::uint8_t* from) {
  return from[0] | std::uint32_t{from[1]} << 8 | std::uint32_t{from[2]} << 16 | std::uint32_t{from[3]} << 24;
}

}  // namespace

void Md5Context::update(const void* bytes, std::uint32_t length) {
  auto at = static_cast<const std::uint8_t*>(bytes);
  std::uint32_t filled = count_[0] / 8 % 64;
  count_[0] += length << 3;
  count_[1] += (length >> 29) + (count_[0] < (length << 3));
  while (length > 0) {
    if (filled == 0 && length >= 64) {
      transform(at);
      at += 64;
      length -= 64;
      continue;
    }
    const std::uint32_t taken = std::min(length, 64 - filled);
    std::memcpy(buffer_ + filled, at, taken);
    at += taken;
    length -= taken;
    filled = (filled + taken) % 64;
    if (filled == 0) transform(buffer_);
  }
}

void Md5Context::finalize() {
  static constexpr std::uint8_t kPadding[64] = {0x80};
  if (finalized_) return;
  std::uint8_t bits[8];
  writeWord(count_[0], bits);
  writeWord(count_[1], bits + 4);
  const std::uint32_t filled = count_[0] / 8 % 64;
  update(kPadding, filled < 56 ? 56 - filled : 120 - filled);
  update(bits, sizeof bits);
  for (int i = 0; i < 4; ++i) writeWord(state_[i], digest_ + 4 * i);
  std::memset(buffer_, 0, sizeof buffer_);
  count_[0] = count_[1] = 0;
  finalized_ = true;
}

std::string Md5Context::hexDigest() const {
  constexpr const char* kDigits = "0123456789abcdef";
  std::string text;
  if (!finalized_) return text;
  for (const std::uint8_t byte : digest_) {
    text += kDigits[byte >> 4];
    text += kDigits[byte & 15];
  }
  return text;
}

void Md5Context::transform(const std::uint8_t* block) {
  auto [a, b, c, d] = state_;
  for (int i = 0; i < 64; ++i) {
    const int round = i / 16;
    const std::uint32_t mixed = round == 0   ? (b & c) | (~b & d)
                                : round == 1 ? (d & b) | (~d & c)
                                : round == 2 ? b ^ c ^ d
                                             : c ^ (b | ~d);
    const int word = round == 0   ? i
                     : round == 1 ? (5 * i + 1) % 16
                     : round == 2 ? (3 * i + 5) % 16
                                  : 7 * i % 16;
    const std::uint32_t sum = a + mixed + kSines[i] + readWord(block + 4 * word);
    a = d;
    d = c;
    c = b;
    b += std::rotl(sum, kShifts[round][i % 4]);
  }
  state_[0] += a;
  state_[1] += b;
  state_[2] += c;
  state_[3] += d;
}

std::string md5Of(const std::string& bytes) {
  Md5Context context;
  context.update(bytes.data(), static_cast<std::uint32_t>(bytes.size()));
  context.finalize();
  return context.hexDigest();
}
