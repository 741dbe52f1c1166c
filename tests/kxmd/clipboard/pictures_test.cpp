/*
 * Checks which clipboard pictures the copy command chooses, how it renders entities into enhanced
 * and old-format metafiles, and how such a picture turns back into entities. The tests draw by
 * typed commands or addText, render through a copy command, then walk the records, play the
 * metafile or convert it into a block. Sizes are compared as ratios or within tolerances, because
 * a picture has units of its own and rounds to whole ones.
 */
#include <cmath>
#include <numbers>
#include <random>

#include "clipboard/copy/copy_clipboard_command.h"
#include "clipboard/copy/picture_size.h"
#include "clipboard/paste/picture_conversion.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/system.h"
#include "host/kxdb/drawing_state.h"
#include "kxdb/block.h"
#include "kxdb/vertex_polylines.h"
#include "platform/machine/device_context.h"
#include "platform/machine/machine.h"
#include "platform/machine/metafiles.h"
#include "platform/machine/user_settings.h"
#include "tests/support/added_text.h"
#include "tests/support/host_test.h"
#include "tests/support/random_numbers.h"

namespace {

class ClipboardPictures : public DocumentTest {
 protected:
  CCopyClipboardCommand copy{*drawing.database};

  // Repeats the id of the newest entity, so a selection of 3001 objects needs just one entity in
  // the drawing. A count of zero gives an empty selection.
  static KxArray<KxDbObjectId> ids(int count = 1) {
    KxArray<KxDbObjectId> all;
    for (int i = 0; i < count; ++i) all.append(newest());
    return all;
  }
};

TEST_F(ClipboardPictures, OfManyObjectsAreMadeForProgramsThatTakeThem) {
  using Programs = std::vector<std::wstring>;
  // With setting 2 and no program running, 3000 objects still get pictures and 3001 get none; a
  // running program brings back just the formats listed for it. Setting 1 yields the enhanced
  // metafile alone, and setting 0 yields nothing even while WordPad runs.
  const struct {
    int objects;
    int setting;
    Programs running;
    std::string made;  // old format, enhanced, bitmap
  } cases[] = {
      {200, 2, {}, "eb"},
      {200, 2, {L"WordPad.exe"}, "ob"},
      {3001, 2, {}, ""},
      {3001, 2, {L"mspaint.exe"}, "b"},
      {3001, 2, {L"EXCEL.EXE"}, "eb"},
      {3000, 2, {}, "eb"},
      {1, 1, {}, "e"},
      {1, 0, {L"wordpad.exe"}, ""},
  };
  type({L"LINE", L"0,0", L"1,0", L""});
  for (const auto& c : cases) {
    host.machine.settings.runningPrograms = c.running;
    host.system.ui.exchange.pictures = static_cast<short>(c.setting);
    CCopyClipboardCommand chosen(*drawing.database);
    chosen.choosePictures(ids(c.objects));
    const std::string made = std::string(chosen.metafilePicture ? "o" : "") +
                             (chosen.enhancedMetafile ? "e" : "") + (chosen.bitmap ? "b" : "");
    EXPECT_EQ(made, c.made) << c.objects << " objects, setting " << c.setting;
  }
}

// As records of lines, in hundredths of a millimetre.
std::vector<RECT> linesIn(std::vector<BYTE> bytes) {
  const OwnedPicture picture(makePicture(std::move(bytes)));
  HDC__ context;
  std::vector<RECT> lines;
  EXPECT_TRUE(EnumEnhMetaFile(
      &context, picture.get(),
      [](HDC, HANDLETABLE*, const ENHMETARECORD* record, int, LPARAM data) {
        const RecordPoints points = pointsOf(*record);
        // The start goes into left and top, the end into right and bottom. These are no ordered
        // rectangles: right may be less than left.
        if (record->iType == EMR_POLYLINE)
          reinterpret_cast<std::vector<RECT>*>(data)->push_back(
              {points.all[0].x, points.all[0].y, points.all[1].x, points.all[1].y});
        return 1;
      },
      reinterpret_cast<LPARAM>(&lines)));
  return lines;
}

TEST_F(ClipboardPictures, ShowThinAndEndlessSelections) {
  host.system.ui.exchange.pictureExtents = 1;
  // Upright and level lines have no extent in one direction, the third is 500,000 times as high as
  // wide, and the last reaches far beyond what integer units hold. Each must still give a picture
  // with both sides from 1 to 32765.
  for (const wchar_t* end : {L"0,5", L"5,0", L"0.001,500", L"1e200,1e200"}) {
    type({L"LINE", L"0,0", end, L""});
    SIZE size;
    const std::vector<BYTE> picture = copy.renderEnhMetafile(ids(), size);
    ASSERT_FALSE(picture.empty()) << end;
    EXPECT_GE(std::min(size.cx, size.cy), 1);
    EXPECT_LE(std::max(size.cx, size.cy), 32765);
  }
  SIZE size;
  EXPECT_TRUE(copy.renderEnhMetafile(ids(0), size).empty());
}

TEST_F(ClipboardPictures, KeepProportionsAndTheObjectsThatTheyShow) {
  // In the turned UCS the lines are 40 and 10 long and at right angles, but they slant in the
  // world, so only a picture with equal scales in both directions keeps their ratio of 4.
  type({L"UCS", L"Z", L"33.3", L"LINE", L"0.1,0.2", L"40.1,0.2", L"", L"LINE", L"0.1,0.2", L"0.1,10.2", L""});
  host.system.ui.exchange.pictureExtents = 1;
  KxArray<KxDbObjectId> both;
  for (const KxDbObjectId& id :
       KxDbObjectPointer<KxDbBlockTableRecord>(drawing.database->modelSpaceId())->entityIds())
    both.append(id);
  // Read after the lines are drawn, so a change in it can only come from rendering.
  const int before = drawing.database->state().dbmod;
  SIZE size;
  const std::vector<RECT> lines = linesIn(copy.renderEnhMetafile(both, size));
  ASSERT_EQ(lines.size(), 2u);
  const auto length = [](const RECT& r) { return std::hypot(r.right - r.left, r.bottom - r.top); };
  EXPECT_NEAR(length(lines[0]) / length(lines[1]), 4, 0.05);
  EXPECT_EQ(drawing.database->state().dbmod, before);
}

TEST_F(ClipboardPictures, OfTheOldFormatCarryTheNewOne) {
  type({L"LINE", L"0,0", L"5,5", L""});
  addText(*drawing.database, L"Room 7", {1, 1, 0}, 1, 0);
  SIZE size;
  const std::vector<BYTE> enhanced = copy.renderEnhMetafile(ids(), size),
                          old = copy.renderMetafilePicture(ids());
  const OwnedPicture back(SetWinMetaFileBits(static_cast<UINT>(old.size() - sizeof(METAFILEPICT)),
                                             old.data() + sizeof(METAFILEPICT), nullptr, nullptr));
  ASSERT_TRUE(back);
  EXPECT_EQ(back->bytes, enhanced);
}

// The older form by its own records, as programs read it that don't know the newer one.
TEST_F(ClipboardPictures, OfTheOldFormatShowTheSameByThemselves) {
  type({L"LINE", L"0,0", L"50,50", L""});
  KxArray<KxDbObjectId> all = ids();
  all.append(addText(*drawing.database, L"Wide \u5B57", {10, 10, 0}, 10, 0));
  SIZE size;
  const OwnedPicture enhanced(makePicture(copy.renderEnhMetafile(all, size)));
  // The call without a buffer returns the size needed, the second fills it. With flags 0 the
  // enhanced original is not embedded, so the picture read back rests on the old records alone.
  std::vector<BYTE> old(GdipEmfToWmfBits(enhanced.get(), 0, nullptr, MM_ANISOTROPIC, 0));
  GdipEmfToWmfBits(enhanced.get(), static_cast<UINT>(old.size()), old.data(), MM_ANISOTROPIC, 0);
  const OwnedPicture back(SetWinMetaFileBits(static_cast<UINT>(old.size()), old.data(), nullptr, nullptr));
  ASSERT_TRUE(back);
  const auto drawn = [](HENHMETAFILE picture) {
    HDC__ context;
    const RECT place{0, 0, 1000, 1000};
    EXPECT_TRUE(PlayEnhMetaFile(&context, picture, &place));
    return context.drawn;
  };
  const std::vector<Drawn> first = drawn(enhanced.get()), second = drawn(back.get());
  ASSERT_EQ(first.size(), 2u);
  ASSERT_EQ(second.size(), 2u);
  EXPECT_EQ(second[0].color, first[0].color);
  EXPECT_EQ(second[1].text, L"Wide ?");  // there is no such letter in the code page
  EXPECT_GT(second[1].textHeight / first[1].textHeight, 0.5);
}

TEST_F(ClipboardPictures, GiveEachLetterItsRoom) {
  addText(*drawing.database, L"iW\u5B57", {1, 1, 0}, 10, 0);
  SIZE size;
  const OwnedPicture picture(makePicture(copy.renderEnhMetafile(ids(), size)));
  std::vector<LONG> steps;
  HDC__ context;
  EnumEnhMetaFile(
      &context, picture.get(),
      [](HDC, HANDLETABLE*, const ENHMETARECORD* head, int, LPARAM data) {
        // The DWORD at byte 72 of a text record is itself an offset in the record. The advances of
        // the letters stand there, four bytes each, so letter 2 has its own at that offset + 8.
        const RecordReader record = readerOf(*head);
        if (head->iType == EMR_EXTTEXTOUTW)
          for (std::size_t i = 0; i < 3; ++i)
            reinterpret_cast<std::vector<LONG>*>(data)->push_back(record.at(record.at<DWORD>(72) + 4 * i));
        return 1;
      },
      reinterpret_cast<LPARAM>(&steps));
  ASSERT_EQ(steps.size(), 3u);
  // A narrow i, a wide W and a full-width character need clearly different advances; one average
  // step for all would fail here.
  EXPECT_LT(3 * steps[0], steps[1]);
  EXPECT_LT(steps[1], steps[2]);
}

// Leads from the drawing to the picture of it that was pasted.
struct Likeness {
  // Moves and scales without turning: with the corner at 10,10 and scale 2, point 3,4 leads to
  // 16,18.
  KxGePoint3d operator()(const KxGePoint3d& point) const {
    return {corner.x + point.x * scale, corner.y + point.y * scale, 0};
  }
  KxGePoint3d corner;
  double scale;
};

TEST_F(ClipboardPictures, AreReadBackInProportion) {
  RandomNumbers random;
  const auto number = [&](double most) { return std::uniform_real_distribution(0.0, most)(random); };
  host.system.ui.exchange.pictureExtents = 1;
  struct Line {
    KxGePoint3d start, end;
  };
  // The first line spans the whole square from 0,0 to 100,100 in which the other lines lie. Its
  // pasted copy later gives both corner and scale.
  std::vector<Line> lines{{{0, 0, 0}, {100, 100, 0}}};
  while (lines.size() < 10) lines.push_back({{number(100), number(100), 0}, {number(100), number(100), 0}});
  struct Text {
    KxGePoint3d position;
    double height, rotation;
  };
  std::vector<Text> texts;
  while (texts.size() < 5) texts.push_back({{20 + number(60), 20 + number(60), 0}, 2 + number(3), number(6)});
  // Lines go in before texts. The checks rely on the block keeping this order, with indices 0 to 9
  // for lines and 10 to 14 for texts.
  KxArray<KxDbObjectId> all;
  for (const Line& line : lines) {
    type({text::format(L"LINE %.9f,%.9f %.9f,%.9f", line.start.x, line.start.y, line.end.x, line.end.y)
              .c_str(),
          L""});
    all.append(newest());
  }
  for (const Text& text : texts)
    all.append(addText(*drawing.database, L"Ab", text.position, text.height, text.rotation));

  const std::vector<BYTE> picture = copy.renderMetafilePicture(all);
  const KxDbObjectPointer<KxDbBlockTableRecord> block(
      convertPicture(*drawing.database, {picture.begin() + sizeof(METAFILEPICT), picture.end()}));
  ASSERT_TRUE(block);
  const KxArray<KxDbObjectId> pasted = block->entityIds();
  ASSERT_EQ(pasted.length(), 15);
  const auto points = [&](int i) { return KxDbObjectPointer<KxDb2dPolyline>(pasted[i])->getStretchPoints(); };
  const KxArray<KxGePoint3d> first = points(0);
  // The pasted first line starts at the image of 0,0, which is the corner. If it is 282.84 long,
  // the scale is 282.84 / 141.42 = 2.
  const Likeness likeness{first[0], first[0].distanceTo(first[1]) / std::hypot(100, 100)};
  const double tolerance = 0.3 * likeness.scale;
  for (int i = 0; i < 10; ++i) {
    const Line& line = lines[static_cast<std::size_t>(i)];
    EXPECT_LT(points(i)[0].distanceTo(likeness(line.start)), tolerance);
    EXPECT_LT(points(i)[1].distanceTo(likeness(line.end)), tolerance);
  }
  for (int i = 10; i < 15; ++i) {
    const Text& text = texts[static_cast<std::size_t>(i - 10)];
    const KxDbObjectPointer<KxDbText> found(pasted[i]);
    EXPECT_LT(found->position().distanceTo(likeness(text.position)), tolerance);
    EXPECT_NEAR(found->height(), text.height * likeness.scale, tolerance);
    // Angles a full turn apart are equal: 6 written and -0.2832 found differ by -6.2832, and the
    // remainder brings that to about 0.
    EXPECT_NEAR(std::remainder(found->rotation() - text.rotation, 2 * std::numbers::pi), 0, 0.01);
  }
}

}  // namespace
