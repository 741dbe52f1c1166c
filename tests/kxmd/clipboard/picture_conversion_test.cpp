/*
 * Checks what the conversion of pasted pictures draws. Tests list records as plain numbers,
 * picture() wraps them as an enhanced picture within an old one, and converted() turns the
 * resulting block into a short text that can be compared. Further tests check that the direction
 * in which a window counts doesn't mirror the result, and that a picture made of old records alone
 * gives its line and its text.
 */
#include "clipboard/paste/picture_conversion.h"

#include "host/kxcore/documents.h"
#include "kxdb/block.h"
#include "kxdb/text.h"
#include "kxdb/text_style.h"
#include "kxdb/vertex_polylines.h"
#include "platform/machine/metafiles.h"
#include "strings/format.h"
#include "tests/support/host_test.h"

namespace {

class ConvertedPictures : public DocumentTest {
 protected:
  // An enhanced picture with these records, inside of an old one.
  static std::vector<BYTE> picture(const std::vector<std::vector<LONG>>& records) {
    RecordWriter writer;
    writer.put(DWORD{EMR_HEADER}, DWORD{108}, RECT{}, RECT{0, 0, 100, 100}, kPictureSignature, DWORD{0x10000},
               DWORD{0}, DWORD{0}, WORD{4}, WORD{0});
    // Pads the header to the 108 bytes that its own size field promises.
    writer.fill(108 - writer.bytes.size());
    for (const std::vector<LONG>& record : records) {
      // The first number is the type, and the size field adds four bytes of its own: {EMR_LINETO,
      // 3, 4} has three numbers and takes 4 + 12 = 16 bytes.
      writer.put(record[0], static_cast<DWORD>(4 + 4 * record.size()));
      for (std::size_t i = 1; i < record.size(); ++i) writer.put(record[i]);
    }
    writer.put(DWORD{EMR_EOF}, DWORD{20}, DWORD{0}, DWORD{16}, DWORD{20});
    const OwnedPicture made(makePicture(writer.bytes));
    // The last argument, 1, has the enhanced picture embedded in the old one. As elsewhere with
    // this function, a first call without a buffer asks for the size.
    std::vector<BYTE> old(GdipEmfToWmfBits(made.get(), 0, nullptr, MM_ANISOTROPIC, 1));
    GdipEmfToWmfBits(made.get(), static_cast<UINT>(old.size()), old.data(), MM_ANISOTROPIC, 1);
    return old;
  }

  // Each line with its points, and "o" when it is closed; each text with its height.
  std::wstring converted(const std::vector<BYTE>& old) {
    const KxDbObjectId id = convertPicture(*drawing.database, old);
    // A null id means that there was nothing to draw, which some of the cases expect.
    if (id.isNull()) return L"nothing";
    const KxDbObjectPointer<KxDbBlockTableRecord> block(id);
    std::wstring all;
    for (const KxDbObjectId& part : block->entityIds()) {
      if (const KxDbObjectPointer<KxDbText> text(part); text)
        all += text::format(L"%s %.3g at %.3g,%.3g", text->textString(), text->height(), text->position().x,
                            text->position().y);
      if (const KxDbObjectPointer<KxDb2dPolyline> line(part); line) {
        if (line->isClosedByFlag()) all += L"o ";
        // Adding 0.0 turns a negative zero into a plain one, which would otherwise be printed as
        // "-0".
        for (const KxGePoint3d& point : line->getStretchPoints())
          all += text::format(L"%g,%g ", point.x + 0.0, point.y + 0.0);
      }
      all += L"| ";
    }
    return all;
  }
};

constexpr LONG kBox = 0;                              // a side of bounds that nobody reads
// The rows hold whole numbers but transforms are read as floats, so these are the bits of 1.0 and
// 2.0.
constexpr LONG kOne = 0x3F800000, kTwo = 0x40000000;  // as decimal numbers

TEST_F(ConvertedPictures, HoldWhatTheirRecordsDraw) {
  // Pictures count y downward and drawings upward, so 1,2 becomes 1,-2. Each EMR_LINETO makes a
  // line of its own from the current point, which is why 3,-4 appears twice in the first row. A
  // path that is given up still moves that point: the line after it starts at 1,0.
  const struct {
    std::vector<std::vector<LONG>> records;
    // In the last row the transforms multiply to 4 in x and 2 in y, so 1,1 is drawn at 4,-2. After
    // EMR_RESTOREDC the same numbers give 1,-1, but the line still starts where the one before it
    // ended.
    const wchar_t* drawn;
  } cases[] = {
      {{{EMR_MOVETOEX, 1, 2}, {EMR_LINETO, 3, 4}, {EMR_LINETO, 5, 6}}, L"1,-2 3,-4 | 3,-4 5,-6 | "},
      {{{EMR_POLYPOLYGON, kBox, kBox, kBox, kBox, 2, 6, 3, 3, 0, 0, 1, 0, 1, 1, 5, 5, 6, 5, 6, 6}},
       L"o 0,0 1,0 1,-1 | o 5,-5 6,-5 6,-6 | "},
      // Counts that reach beyond the record, and a line of one point.
      {{{EMR_POLYGON, kBox, kBox, kBox, kBox, 9, 0, 0, 1, 0, 1, 1}}, L"nothing"},
      {{{EMR_POLYLINE, kBox, kBox, kBox, kBox, 1, 7, 7}}, L"nothing"},
      // A stroked path is drawn once, one that was given up or filled never.
      {{{EMR_BEGINPATH},
        {EMR_MOVETOEX, 0, 0},
        {EMR_LINETO, 1, 0},
        {EMR_ENDPATH},
        {EMR_STROKEPATH, kBox, kBox, kBox, kBox},
        {EMR_STROKEPATH, kBox, kBox, kBox, kBox}},
       L"0,0 1,0 | "},
      {{{EMR_BEGINPATH}, {EMR_LINETO, 1, 0}, {EMR_ABORTPATH}, {EMR_LINETO, 2, 0}}, L"1,0 2,0 | "},
      // The same transform for all that follows, until an earlier one comes back.
      {{{EMR_SAVEDC},
        {EMR_SETWORLDTRANSFORM, kTwo, 0, 0, kTwo, 0, 0},
        {EMR_MODIFYWORLDTRANSFORM, kTwo, 0, 0, kOne, 0, 0, 2},
        {EMR_LINETO, 1, 1},
        {EMR_RESTOREDC, -1},
        {EMR_LINETO, 1, 1}},
       L"0,0 4,-2 | 4,-2 1,-1 | "},
  };
  for (const auto& c : cases) EXPECT_EQ(converted(picture(c.records)), c.drawn);
}

// Windows that count upward or to the left are no reason to mirror what they show.
TEST_F(ConvertedPictures, StandUprightWhicheverWayTheyCount) {
  // Draws one line in a window of the given extents and returns the way from its start to its end,
  // so a shift of the whole picture doesn't matter.
  const auto shape = [&](LONG width, LONG height, LONG x, LONG y) {
    const KxDbObjectPointer<KxDbBlockTableRecord> block(
        convertPicture(*drawing.database, picture({{EMR_SETWINDOWEXTEX, 0, 50},  // ignored
                                                   {EMR_SETWINDOWEXTEX, width, height},
                                                   {EMR_LINETO, x, y}})));
    const KxArray<KxGePoint3d> points =
        KxDbObjectPointer<KxDb2dPolyline>(block->entityIds()[0])->getStretchPoints();
    return points[1] - points[0];
  };
  const KxGeVector3d plain = shape(100, 100, 10, 20);
  EXPECT_GT(plain.x, 0);
  EXPECT_LT(plain.y, 0);
  // Extent and coordinate change their signs together: -20 of -100 is the same fifth of the window
  // as 20 of 100.
  EXPECT_EQ(shape(100, -100, 10, -20), plain);
  EXPECT_EQ(shape(-100, 100, -10, 20), plain);
}

TEST_F(ConvertedPictures, OfEarlierProgramsHaveTheirLinesAndTexts) {
  RecordWriter writer;
  writer.put(WORD{1}, WORD{9}, WORD{0x300}, DWORD{0}, WORD{0}, DWORD{0}, WORD{0});
  // Sizes count words of two bytes: two for the size, one for the function and one for each short
  // make 5.
  writer.put(DWORD{5}, WORD{0x020C}, short{100}, short{100});                               // window
  writer.put(DWORD{8}, WORD{0x02FA}, WORD{0}, WORD{1}, WORD{0}, DWORD{0xFF});               // pen
  // Objects are numbered as they are made, so the pen just created is number 0.
  writer.put(DWORD{4}, WORD{0x012D}, WORD{0});                                              // select
  writer.put(DWORD{8}, WORD{0x0325}, WORD{2}, short{0}, short{0}, short{40}, short{20});    // line
  // Both letters share one word, which gives 2 + 1 + 1 + 1 + 2 = 7.
  writer.put(DWORD{7}, WORD{0x0521}, WORD{2}, BYTE{'A'}, BYTE{'b'}, short{30}, short{50});  // text
  writer.put(DWORD{3}, WORD{0});
  const KxDbObjectPointer<KxDbBlockTableRecord> block(convertPicture(*drawing.database, writer.bytes));
  ASSERT_TRUE(block);
  ASSERT_EQ(block->entityIds().length(), 2);
  const KxDbObjectPointer<KxDb2dPolyline> line(block->entityIds()[0]);
  // The lowest byte of a color is its red, so 0xFF is pure red.
  EXPECT_EQ(line->color().red(), 255);
  const KxArray<KxGePoint3d> points = line->getStretchPoints();
  // The line goes 40 to the right and 20 down. The check is on this ratio, so it holds at any
  // scale.
  EXPECT_DOUBLE_EQ(points[1].x, -2 * points[1].y);
  EXPECT_EQ(KxDbObjectPointer<KxDbText>(block->entityIds()[1])->textString(), L"Ab");
}

}  // namespace
