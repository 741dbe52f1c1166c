/*
 * Overwrites and cuts the bytes of a valid colour chunk at random and reads it back, which must
 * yield no name longer than the whole chunk.
 */
#include <gtest/gtest.h>

#include "maintenance/comparison/color_chunk.h"
#include "tests/support/random_numbers.h"

namespace {

// Drawings come from anywhere, and their bytes may say anything of themselves.
TEST(DamagedColors, AreReadNoFurtherThanTheyGo) {
  RandomNumbers random;
  KxCmColor named(KxCmEntityColor::kByACI, 1);
  named.setNames(L"Signal red", L"House colours");
  const KxArray<std::uint8_t> whole = colorChunk(named);
  for (int run = 0; run < 10'000; ++run) {
    // One to four bytes are overwritten, with odds of one in three for a forced 255, before bytes
    // are dropped from the end at even odds.
    KxArray<std::uint8_t> bytes = whole;
    for (int i = static_cast<int>(random() % 4); i >= 0; --i)
      bytes[static_cast<int>(random() % static_cast<unsigned>(bytes.length()))] =
          static_cast<std::uint8_t>(random() % 3 ? random() : 255);
    while (random() % 2 && !bytes.isEmpty()) bytes.removeAt(bytes.length() - 1);
    KxCmColor read;
    readColorChunk(bytes, read);
    EXPECT_LE(read.colorName().length(), whole.length());
  }
}

}  // namespace
