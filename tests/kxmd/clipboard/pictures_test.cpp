#include <limits>

#include "clipboard/copy/copy_clipboard_command.h"
#include "clipboard/copy/picture_size.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/system.h"
#include "kxdb/block.h"
#include "platform/machine/device_context.h"
#include "platform/machine/machine.h"
#include "platform/machine/metafiles.h"
#include "platform/machine/user_settings.h"
#include "tests/support/host_test.h"

namespace {

class ClipboardPictures : public DocumentTest {
 protected:
  CCopyClipboardCommand copy{*drawing.database};

  static KxArray<KxDbObjectId> ids(int count = 1) {
    KxArray<KxDbObjectId> all;
    for (int i = 0; i < count; ++i) all.append(newest());
    return all;
  }
};

TEST_F(ClipboardPictures, OfManyObjectsAreMadeForProgramsThatTakeThem) {
  using Programs = std::vector<std::wstring>;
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
  type({L"UCS", L"Z", L"33.3", L"LINE", L"0.1,0.2", L"40.1,0.2", L"", L"LINE", L"0.1,0.2", L"0.1,10.2", L""});
  host.system.ui.exchange.pictureExtents = 1;
  KxArray<KxDbObjectId> both;
  for (const KxDbObjectId& id : KxDbObjectPointer<KxDbBlockTableRecord>(drawing.database->modelSpaceId())->entityIds())
    both.append(id);
  const std::uint64_t before = drawing.database->dbmod();
  SIZE size;
  const std::vector<RECT> lines = linesIn(copy.renderEnhMetafile(both, size));
  ASSERT_EQ(lines.size(), 2u);
  const auto length = [](const RECT& r) { return std::hypot(r.right - r.left, r.bottom - r.top); };
  EXPECT_NEAR(length(lines[0]) / length(lines[1]), 4, 0.05);
  EXPECT_EQ(drawing.database->dbmod(), before);
}

TEST_F(ClipboardPictures, OfTheOldFormatCarryTheNewOne) {
  type({L"LINE", L"0,0", L"5,5", L"", L"TEXT", L"1,1", L"1", L"0", L"Room 7", L""});
  SIZE size;
  const std::vector<BYTE> enhanced = copy.renderEnhMetafile(ids(), size), old = copy.renderMetafilePicture(ids());
  const OwnedPicture back(SetWinMetaFileBits(static_cast<UINT>(old.size() - sizeof(METAFILEPICT)),
                                             old.data() + sizeof(METAFILEPICT), nullptr, nullptr));
  ASSERT_TRUE(back);
  EXPECT_EQ(back->bytes, enhanced);
}

}  // namespace
