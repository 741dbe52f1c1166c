/*
 * Builds bitmap files in memory, stores them as files of the machine and loads them into
 * CDIBitmap. Intact pictures must come out of saveFile() as they went in, at each colour depth and
 * in both row orders; shortened ones must be refused, and ones with damaged headers must be
 * refused or be fit to draw.
 */
#include "session/about/dib.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "tests/support/host_test.h"
#include "tests/support/random_numbers.h"

namespace {

class BitmapFile : public HostTest {
 protected:
  static std::string file(int width, int height, int depth) {
    BITMAPFILEHEADER outer;
    BITMAPINFOHEADER header;
    // Up to 8 bits a pixel there is a colour table with one entry for each value, so 256 entries
    // of 4 bytes at depth 8; above that there is none.
    const std::size_t colours = depth <= 8 ? (std::size_t{1} << depth) * sizeof(RGBQUAD) : 0;
    // Rows are padded to whole groups of 4 bytes: 7 pixels of 24 bits are 168 bits, which take 6
    // groups or 24 bytes.
    const std::size_t row = static_cast<std::size_t>((width * depth + 31) / 32 * 4);
    header.biSize = 40;
    header.biWidth = width;
    header.biHeight = height;
    header.biPlanes = 1;
    header.biBitCount = static_cast<WORD>(depth);
    outer.bfType = 0x4D42;
    outer.bfOffBits = static_cast<DWORD>(sizeof outer + sizeof header + colours);
    std::string bytes(reinterpret_cast<const char*>(&outer), sizeof outer);
    bytes.append(reinterpret_cast<const char*>(&header), sizeof header);
    // Fills the colour table and the pixels in one run with varying bytes, so that shifted or
    // swapped data would be noticed. A negative height still means that many rows, hence the
    // abs().
    for (std::size_t i = 0; i < colours + row * static_cast<std::size_t>(std::abs(height)); ++i)
      bytes += static_cast<char>(i * 37);
    return bytes;
  }
  bool reads(const std::string& bytes, CDIBitmap& picture) {
    host.machine.files.replace(L"C:\\in.bmp", bytes);
    return picture.loadFile(L"C:\\in.bmp");
  }
};

TEST_F(BitmapFile, IsWrittenAsItWasRead) {
  for (const int depth : {1, 4, 8, 16, 24, 32})
    for (const int height : {5, -5}) {
      const std::string bytes = file(7, height, depth);
      CDIBitmap picture;
      ASSERT_TRUE(reads(bytes, picture)) << depth;
      EXPECT_EQ(picture.width(), 7);
      EXPECT_EQ(picture.height(), 5);
      ASSERT_TRUE(picture.saveFile(L"C:\\out.bmp"));
      std::string written;
      host.machine.files.read(L"C:\\out.bmp", written);
      // The first 14 bytes are the file header, which is left out of the comparison.
      EXPECT_EQ(written.substr(14), bytes.substr(14)) << depth;
    }
}

TEST_F(BitmapFile, IsRefusedOrReadWhateverIsInIt) {
  RandomNumbers random;
  const std::string whole = file(9, 6, 8);
  // The whole file has 14 + 40 + 1024 + 6 * 12 = 1150 bytes and the last length tried is 1148, so
  // even two missing bytes must lead to a refusal.
  for (std::size_t length = 0; length < whole.size(); length += 7) {
    CDIBitmap picture;
    EXPECT_FALSE(reads(whole.substr(0, length), picture)) << length;
    EXPECT_TRUE(picture.isEmpty());
  }
  CMemoryDC context;
  for (int round = 0; round < 300; ++round) {
    std::string bytes = whole;
    // The first 54 bytes are the two headers, so sizes, depth and offsets are hit while the pixels
    // stay. Either answer of reads() will do; what counts is that drawing an accepted picture gets
    // through.
    for (int i = 0; i < 3; ++i) bytes[random() % 54] = static_cast<char>(random());
    CDIBitmap picture;
    if (reads(bytes, picture)) picture.draw(context, 0, 0);
  }
}

}  // namespace
