/*
 * Checks the slide format byte by byte, written and read. Expected files are put together from
 * 16-bit words by hand, so that an error shared by writer and reader can't hide, and other tests
 * pass records through both. Broken files must be reported as not whole, and slides in a library
 * are found through its directory of names and offsets. Cut and randomly changed libraries test
 * the limits of the reader.
 */
#include "tests/kxmd/slide/slide_streams.h"
#include "tests/support/host_test.h"
#include "tests/support/random_numbers.h"

namespace {

using enum SlideKind;

const SlideRecordList kNothing;
const SlideRecordList kSlide = {{Vector, 7, {{0, 0}, {1599, 999}}},
                                {Fill, 255, {{10, 0}, {20, 300}, {5, 40}, {3, 0}}},
                                {Dot, 1, {{800, 500}}},
                                {Vector, 1, {{5, 6}, {5, 7}}}};

// Puts the low byte first; a negative value becomes its two's complement, so -8 is F8 FF.
std::string words(std::initializer_list<int> values) {
  std::string bytes;
  for (const int value : values) {
    bytes += static_cast<char>(value & 0xFF);
    bytes += static_cast<char>(value >> 8 & 0xFF);
  }
  return bytes;
}

// The length is given because the text holds a zero byte. After these 19 bytes come width, height,
// and their ratio times ten million, 16,000,000 for 1600 by 1000, with the low word first. The
// reader can tell the byte order from 0x1234.
const std::string kHeader = std::string("AutoCAD Slide\r\n\x1A\0V\x02", 19) +
                            words({1600, 1000, 16'000'000 & 0xFFFF, 16'000'000 >> 16, 2, 0x1234});

TEST(SlideFile, HasTheLayoutThatOthersRead) {
  EXPECT_EQ(slideBytes(1600, 1000, kNothing), kHeader + words({0xFC00}));
  // The colour word stands once for both vectors, and the second repeats the point (3, 4). The
  // fill's 4 counts its three vertices and a closing one, which is the last vertex again with y
  // made negative: (9, 8) as (9, -8).
  EXPECT_EQ(
      slideBytes(1600, 1000, {{Vector, 7, {{1, 2}, {3, 4}, {5, 6}}}, {Fill, 3, {{1, 2}, {9, 2}, {9, 8}}}}),
      kHeader + words({0xFF07, 1, 2, 3,      4, 3, 4,      5, 6, 0xFF03, 0xFD00, 4,  0xFD00,
                       0xFD00, 1, 2, 0xFD00, 9, 2, 0xFD00, 9, 8, 0xFD00, 9,      -8, 0xFC00}));
  // The ratio lies after the 19 bytes and two words, at byte 23. It is 0 here, as there is no
  // height to divide by.
  EXPECT_EQ(slideBytes(100, 0, kNothing).substr(23, 4), std::string(4, '\0')) << "the aspect of no height";
}

TEST(SlideFile, ReadsBackWhatWasWritten) {
  const ReadSlide slide = readSlide(slideBytes(1600, 1000, kSlide));
  EXPECT_TRUE(slide.whole);
  EXPECT_EQ(slide.highX, 1600);
  EXPECT_EQ(slide.highY, 1000);
  ASSERT_EQ(slide.records.length(), kSlide.length());
  EXPECT_EQ(slide.records[0], kSlide[0]);
  // The same ring, begun one vertex later. A y of 0 has no negative, so (5, 40) is put last in
  // place of (3, 0).
  EXPECT_EQ(slide.records[1].points, (KxArray<POINT>{{3, 0}, {10, 0}, {20, 300}, {5, 40}}))
      << "a last vertex on the bottom edge could not mark the end";
  EXPECT_EQ(slide.records[2], kSlide[2]);
  EXPECT_EQ(slide.records[3], kSlide[3]);
}

TEST(SlideFile, ReadsWordsOfEitherByteOrder) {
  std::string swapped = slideBytes(1600, 1000, kSlide);
  // Only the words are swapped; the first 19 bytes are text and read the same in either order.
  for (std::size_t i = 19; i < swapped.size(); i += 2) std::swap(swapped[i], swapped[i + 1]);
  const ReadSlide slide = readSlide(swapped);
  EXPECT_TRUE(slide.whole);
  EXPECT_EQ(slide.highX, 1600);
  // Compared with what the unswapped file reads as, not with kSlide, whose fill comes back
  // rotated.
  EXPECT_EQ(slide.records, readSlide(slideBytes(1600, 1000, kSlide)).records);
}

TEST(SlideFile, ReadsShortVectorsFromTheLastPoint) {
  // Short vectors count from the last point, (100, 100) at first. The FB one adds (1, -2) and (3,
  // 4) to it, giving (101, 98) and (103, 104), and its start becomes the last point. An FE one
  // starts at the last point and leaves its end behind: (101, 98) to (106, 97), then on to (105,
  // 98).
  const std::string body = words({0xFF02, 100, 100, 200, 200}) + "\x01\xFB\xFE\x03\x04" + "\x05\xFE\xFF";
  const ReadSlide slide = readSlide(kHeader + body + "\xFF\xFE\x01" + words({0xFC00}));
  EXPECT_TRUE(slide.whole);
  EXPECT_EQ(slide.records, (SlideRecordList{{Vector, 2, {{100, 100}, {200, 200}}},
                                            {Vector, 2, {{101, 98}, {103, 104}}},
                                            {Vector, 2, {{101, 98}, {106, 97}}},
                                            {Vector, 2, {{106, 97}, {105, 98}}}}));
}

TEST(SlideFile, TellsAGoodFileFromABrokenOne) {
  const std::string end = words({0xFC00});
  // The 3 announces two vertices and the closing one, whose negative y ends the fill.
  const std::string start = words({0xFD00, 3, 0xFD00}), vertex = words({0xFD00, 5, 6});
  const std::string last = words({0xFD00, 5, -6});
  std::string lowerCase = kHeader, levelThree = kHeader;
  lowerCase.replace(0, 13, "autocad slide");
  levelThree[18] = 3;
  // A fill must close exactly where its count says. One that breaks off gives no record, while a
  // vertex outside a fill is skipped and the file stays whole.
  const struct {
    const char* what;
    std::string bytes;
    bool whole;
    int records;
  } files[] = {{"a start in lower case", lowerCase + end, true, 0},
               {"level 3", levelThree + end, false, 0},
               {"another start", "Z" + kHeader.substr(1) + end, false, 0},
               {"a fill", kHeader + start + vertex + vertex + last + end, true, 1},
               {"a fill that ends early", kHeader + start + vertex + last + vertex + end, false, 0},
               {"a fill that holds something else", kHeader + start + vertex + end + end + end, false, 0},
               {"a fill record without a fill", kHeader + vertex + end, true, 0},
               {"a record that does not exist", kHeader + vertex + words({0x8000}) + end, false, 0}};
  for (const auto& file : files) {
    const ReadSlide slide = readSlide(file.bytes);
    EXPECT_EQ(slide.whole, file.whole) << file.what;
    EXPECT_EQ(slide.records.length(), file.records) << file.what;
  }
}

class SlideLibrary : public testing::Test {
 protected:
  // An entry is 36 bytes: the name filled up to 32 with zeros, then the offset with its low word
  // first.
  static std::string entry(std::string name, std::size_t offset) {
    name.resize(32);
    return name + words({static_cast<int>(offset & 0xFFFF), static_cast<int>(offset >> 16)});
  }

  Host host;
  const std::string plan = slideBytes(1600, 1000, kSlide), empty = slideBytes(20, 10, kNothing);
  // The first slide starts at 32 + 3 * 36 = 140. The second name fills all 32 characters and so
  // has no zero after it. The third is split because the e would otherwise count as part of the
  // hexadecimal number. Needs plan and empty, which must stay declared before it.
  const std::string library = std::string(32, 'x') + entry("Plan", 140) +
                              entry("abcdefghijklmnopqrstuvwxyz012345", 140 + plan.size()) +
                              entry(
                                  "Gr\xF6\xDF"
                                  "e",
                                  0x80000000) +
                              plan + empty;
};

TEST_F(SlideLibrary, FindsASlideByItsName) {
  EXPECT_EQ(readSlide(library, L"PLAN").records.length(), kSlide.length());
  // The width of 20 tells that the second slide was reached.
  EXPECT_EQ(readSlide(library, L"ABCDEFGHIJKLMNOPQRSTUVWXYZ012345").highX, 20) << "a name without an end";
  EXPECT_FALSE(readSlide(library, L"größe").whole) << "it would lie before the start of the library";
  EXPECT_FALSE(readSlide(library, L"Pla").whole);
}

TEST_F(SlideLibrary, IsRefusedWhereverItIsCut) {
  // Every length short of the last byte of plan, so the cut falls in the start, the directory and
  // the slide in turn.
  for (std::size_t length = 0; length < 140 + plan.size(); ++length)
    EXPECT_FALSE(readSlide(library.substr(0, length), L"plan").whole) << length;
  for (std::size_t length = 0; length < plan.size(); ++length)
    EXPECT_FALSE(readSlide(plan.substr(0, length)).whole) << length;
}

TEST_F(SlideLibrary, SurvivesChangedBytes) {
  RandomNumbers random;
  for (int i = 0; i < 20000; ++i) {
    std::string changed = library;
    // Here names, offsets and the start of the slide may change too. Whether a slide is found is
    // left open, but a record must have points, since those who draw it take the first without
    // asking.
    for (std::size_t n = 1 + random() % 4; n > 0; --n)
      changed[random() % changed.size()] = static_cast<char>(random() % 256);
    const ReadSlide slide = readSlide(changed, L"plan");
    for (const SlideRecord& record : slide.records) ASSERT_FALSE(record.points.isEmpty());
  }
}

}  // namespace
