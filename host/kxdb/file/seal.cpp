/*
 * Ends a text with a checksum of it, tests that checksum, and can put right one wrong letter by
 * it. The sum is FNV-1a with 64 bits: each letter is put in by xor and a multiplication, and both
 * can be undone, so that sums can be worked out from either end of the text. Writing, testing and
 * mending all use sealOf, and a change to its form would make the seals of existing files fail.
 */
#include "host/kxdb/file/seal.h"

#include <algorithm>
#include <charconv>
#include <cstdint>
#include <vector>

#include "host/kxdb/file/group_codes.h"

namespace {

using Sum = std::uint64_t;

constexpr Sum kFirst = 0xCBF29CE484222325, kFactor = 0x100000001B3;
// This holds while kSeal has three digits: with two line breaks they are the 5, and the whole seal
// has 21 letters.
constexpr std::size_t kSumDigits = 16, kSealSize = 5 + kSumDigits;

// With which kFactor makes 1.
constexpr Sum inverseFactor() {
  Sum inverse = kFactor;
  // Each round doubles the number of right low bits. An odd number is its own inverse modulo 8, so
  // 3 bits become 6, 12, 24, 48 and 96, which covers all 64.
  for (int i = 0; i < 5; ++i) inverse *= 2 - kFactor * inverse;
  return inverse;
}
static_assert(kFactor * inverseFactor() == 1);

Sum after(Sum sum, char letter) { return (sum ^ static_cast<unsigned char>(letter)) * kFactor; }
Sum before(Sum sum, char letter) { return sum * inverseFactor() ^ static_cast<unsigned char>(letter); }

std::string sealOf(std::string_view text) {
  Sum sum = kFirst;
  for (const char c : text) sum = after(sum, c);
  char digits[kSumDigits];
  const std::string_view written(
      digits, static_cast<std::size_t>(std::to_chars(digits, digits + kSumDigits, sum, 16).ptr - digits));
  // to_chars writes no leading zeros; they are filled in, as the size of a seal has to be the same
  // for each sum.
  return std::to_string(int{kSeal}) + "\n" + std::string(kSumDigits - written.size(), '0') +
         std::string(written) + "\n";
}

// Forwards up to a letter, and back to it from the sum that the seal names, only the right one lies between.
bool mendLetter(std::string& text, std::size_t size, Sum sealedSum) {
  constexpr std::size_t kBlock = 4096;
  std::vector<Sum> starts;  // of each block
  Sum sum = kFirst;
  for (std::size_t i = 0; i < size; ++i) {
    // One sum is kept for 4096 letters, and those within a block are worked out again in its turn.
    // This saves eight bytes for each letter of a long text.
    if (i % kBlock == 0) starts.push_back(sum);
    sum = after(sum, text[i]);
  }
  std::vector<Sum> sums;  // in front of each letter of a block
  for (Sum wanted = sealedSum; !starts.empty(); starts.pop_back()) {
    const std::size_t start = (starts.size() - 1) * kBlock, end = std::min(start + kBlock, size);
    sums.assign(1, starts.back());
    for (std::size_t i = start; i + 1 < end; ++i) sums.push_back(after(sums.back(), text[i]));
    for (std::size_t i = end; i-- > start; wanted = before(wanted, text[i])) {
      // The sum in front, xor the letter, times kFactor has to give wanted. Solved for the letter,
      // a wrong place mostly gives a number far above 0xFF, which no letter has.
      const Sum letter = sums[i - start] ^ (wanted * inverseFactor());
      if (letter > 0xFF) continue;
      text[i] = static_cast<char>(letter);
      return true;
    }
  }
  return false;
}

}  // namespace

std::string sealed(std::string text) { return std::move(text.append(sealOf(text))); }

bool isSealed(std::string_view text) {
  // A text shorter than a seal gets an empty body instead of a size below zero, and can't equal
  // the full seal that is made for it.
  const std::string_view body = text.substr(0, text.size() - std::min(text.size(), kSealSize));
  return sealOf(body) == text.substr(body.size());
}

bool mendBySeal(std::string& text) {
  if (text.size() <= kSealSize) return false;
  const std::size_t size = text.size() - kSealSize;
  const std::string right = sealOf(std::string_view(text).substr(0, size));
  int wrong = 0;  // letters of the seal itself
  for (std::size_t i = 0; i < kSealSize; ++i) wrong += text[size + i] != right[i];
  // With no more than one letter of the seal wrong, the body still fits the rest of it, so the
  // seal is the damaged part and is written anew.
  if (wrong <= 1) return text.replace(size, kSealSize, right), true;
  Sum sum = 0;
  // The digits stand at the end of the text, in front of the last line break.
  const char* const digits = text.data() + size + kSealSize - 1 - kSumDigits;
  const bool isRead = std::from_chars(digits, digits + kSumDigits, sum, 16).ptr == digits + kSumDigits;
  return isRead && mendLetter(text, size, sum);
}
