/*
 * Works the object commands the way a user does, with typed commands and dialog steps, and checks
 * the frames they leave in the drawing: data, size, kind, and what undoing makes of them. The
 * objects come from small files on the simulated drive, and a helper fetches the newest frame
 * again after each command, as undoing, opening or starting a drawing can leave an earlier one
 * behind. The call log serves both ways: tests set the answers of named calls to bring about
 * failures, and count calls to see what was reached. The last tests put plain text on the
 * clipboard and paste it.
 */
#include <cmath>

#include "afx/ole_item.h"
#include "host/kxcore/documents.h"
#include "kxcore/command_line.h"
#include "kxcore/ole_drop_file.h"
#include "kxcore/system.h"
#include "kxdb/block.h"
#include "kxdb/mtext.h"
#include "kxdb/ole_frame.h"
#include "kxdb/services.h"
#include "platform/machine/call_log.h"
#include "platform/machine/device_context.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/machine/windows.h"
#include "platform/ole/item_record.h"
#include "platform/strings/utf16_bytes.h"
#include "tests/support/command_test.h"
#include "win/clipboard_formats.h"
#include "win/ole_links.h"

namespace {

constexpr const wchar_t* kNotes = L"C:\\notes.txt";

// Objects of text files, in a drawing that shows a hundred units or so.
class OleObjects : public CommandTest {
 protected:
  OleObjects() {
    host.machine.files.replace(kNotes, "Room 7\r\nclean the windows\r\n");
    type({L"ZOOM", L"W", L"0,0", L"400,300"});
  }

  // Of whichever drawing is open now.
  static int entityCount() {
    const KxDbDatabase* open = kxdbHostApplicationServices()->workingDatabase();
    return KxDbObjectPointer<KxDbBlockTableRecord>(open->currentSpaceId())->entityIds().length();
  }
  static KxDbObjectPointer<KxDbOle2Frame> frame() { return newest<KxDbOle2Frame>(); }
  void insertFile(const wchar_t* file) {
    // The formatted text is a temporary that lives until the end of this statement, so its c_str()
    // holds for the whole call of type().
    type({L"INSERTOBJ", L"!click 102", text::format(L"!set 104 %s", file).c_str(), L"!click ok"});
  }
  void insertLink() {
    type({L"INSERTOBJ", L"!click 102", text::format(L"!set 104 %s", kNotes).c_str(), L"!click 105",
          L"!click ok"});
  }
  // With the only frame chosen before it.
  void choose(std::initializer_list<const wchar_t*> steps) {
    // Only the point is kept. The frame is let go at the end of this line, before any command
    // needs it for itself.
    const KxGePoint3d corner = frame()->location();
    type({text::format(L"!pick %.6f,%.6f", corner.x, corner.y).c_str()});
    type(steps);
  }
  // As high as the lines of the notes come out in the drawing, in millimetres.
  static double textHeight() {
    // Ten points are 10/72 of an inch, about 3.53 mm, the height of the text at its natural size.
    constexpr double kTenPoints = 25.4 * 10 / 72;
    SIZE extent;
    const auto open = frame();
    open->getOleClientItem()->GetCachedExtent(&extent);
    // The extent is in hundredths of a millimetre, and this turns it into drawing units,
    // millimetres or inches. An extent of 1000 is 10 units in a metric drawing; if the frame is 20
    // high there, the object is scaled by 2 and its text is about 7.06 mm high.
    const double units = open->database()->measurement() ? 0.01 : 1.0 / 2540;
    return kTenPoints * open->wcsHeight() / (extent.cy * units);
  }
};

TEST_F(OleObjects, AreMadeOfFilesAndStayTheSameInFilesAndCopies) {
  insertFile(kNotes);
  ASSERT_TRUE(frame());
  const KxArray<std::uint8_t> data = frame()->itemData();
  EXPECT_GT(frame()->wcsWidth(), 0);
  type({L"QSAVE", L"plan", L"!click ok", L"CLOSE", L"OPEN", L"plan", L"!click ok"});
  ASSERT_TRUE(frame());
  EXPECT_EQ(frame()->itemData(), data);
  EXPECT_EQ(frame()->getOleClientItem()->GetType(), OT_EMBEDDED);
  // The copy is the newest frame from here on, so the comparison of data below looks at the copy
  // and not at its source.
  type({L"COPY", L"ALL", L"", L"0,0", L"10,0"});
  EXPECT_EQ(entityCount(), 2);
  EXPECT_EQ(frame()->itemData(), data);
  type({L"U"});
  EXPECT_EQ(entityCount(), 1);
}

TEST_F(OleObjects, AreRefusedWithoutATrace) {
  // The ending in capitals is still taken for that of a drawing, which is refused with a message
  // of its own.
  host.machine.files.replace(L"C:\\plan.DWG", "drawing");
  // The length is given because the first byte is zero, where a string made from the bare pointer
  // would end.
  host.machine.files.replace(L"C:\\picture.bin", std::string("\0\1\2", 3));
  const struct {
    const wchar_t* file;
    const wchar_t* message;
  } cases[] = {{L"C:\\plan.DWG", L"不能将图形文件"},
               {L"C:\\picture.bin", L"无法创建对象"},
               {L"C:\\none.txt", L"无法创建对象"}};
  for (const auto& c : cases) {
    type({L"INSERTOBJ", L"!click 102", text::format(L"!set 104 %s", c.file).c_str(), L"!click ok",
          L"!click ok"});
    EXPECT_NE(shown().find(c.message), std::wstring::npos) << c.file;
  }
  // This time the file is good and the failure comes from a call further in. The count below
  // covers the earlier refusals as well, since nothing was counted after those.
  host.machine.calls.setAnswer(L"CreateCloneFrom", -1);
  insertFile(kNotes);
  EXPECT_EQ(entityCount(), 0);
}

TEST_F(OleObjects, HaveTheirTextAsHighAsTyped) {
  for (const bool isMetric : {true, false}) {
    // choose() relies on there being a single frame, so the one from the round before has to go.
    type({L"ERASE", L"ALL", L""});
    drawing.database->setMeasurement(isMetric);
    insertFile(kNotes);
    choose({L"OLESCALE", L"!set 42753 0.25", L"!click ok"});
    // The typed height is in drawing units and textHeight() answers in millimetres: 0.25 stays
    // 0.25 in a metric drawing and is 6.35 in one in inches.
    EXPECT_NEAR(textHeight(), isMetric ? 0.25 : 0.25 * 25.4, 1e-6);
    choose({L"OLESCALE", L"!click ok"});  // shows what it is, and keeps it
    EXPECT_NEAR(textHeight(), isMetric ? 0.25 : 0.25 * 25.4, 1e-6);
    choose({L"OLERESET"});
    EXPECT_NEAR(textHeight(), 25.4 * 10 / 72, 1e-6);
  }
}

TEST_F(OleObjects, RememberTheFontOfTheirText) {
  insertFile(kNotes);
  choose({L"OLESCALE", L"!set 42753 0.25", L"!click ok"});
  const auto font = [&] {
    // Without such data this gives "none", so the two checks below tell a missing entry from an
    // empty name.
    const auto* items = frame()->xData(L"ACAD");
    return items ? std::wstring((*items)[1].text.view()) : L"none";
  };
  EXPECT_NE(font(), L"none");
  EXPECT_NE(font(), L"");
}

TEST_F(OleObjects, RefuseATextWithoutHeight) {
  insertFile(kNotes);
  const double before = frame()->wcsHeight();
  // Both values go into the same dialog, which therefore has to stay open after each refused ok
  // until it is left by esc.
  choose({L"OLESCALE", L"!set 42753 0.000001", L"!click ok", L"!set 42753 nonsense", L"!click ok", L"!esc"});
  // Compared exactly, as a refused height must not touch the frame at all, not even by rounding.
  EXPECT_EQ(frame()->wcsHeight(), before);
}

TEST_F(OleObjects, ThatAreLinkedFollowTheirFile) {
  insertLink();
  ASSERT_TRUE(frame());
  const KxArray<std::uint8_t> before = frame()->itemData();
  host.machine.files.replace(kNotes, "Room 8\r\n");
  // Opening the list is enough to bring the link up to date; cancelling does not take that back,
  // but U does.
  type({L"OLELINKS", L"!click cancel"});
  const KxArray<std::uint8_t> after = frame()->itemData();
  EXPECT_FALSE(after == before);
  type({L"U"});
  EXPECT_EQ(frame()->itemData(), before);
  type({L"REDO"});
  EXPECT_EQ(frame()->itemData(), after);

  // The second round of OLELINKS meets a reload that fails. afterLinks is still counted once for
  // each round, so a failure does not skip it.
  host.machine.calls.setAnswer(L"Reload", -1);
  type({L"OLELINKS", L"!click cancel"});
  EXPECT_EQ(host.machine.calls.count(L"afterLinks"), 2u);
  host.machine.calls.setAnswer(L"Reload", 1);
  type({L"OLELINKS", L"!click 216", L"!click cancel"});  // breaks it
  // A broken link leaves a static object, which has no source to follow any more.
  EXPECT_EQ(frame()->getOleClientItem()->GetType(), OT_STATIC);
}

TEST_F(OleObjects, OpenByCommandAndDoubleClickUnlessTheirLayerIsLocked) {
  insertFile(kNotes);
  const wchar_t* const twice = L"!dblclick 10 10";
  const auto verbs = [&] { return host.machine.calls.count(L"DoVerb"); };
  // Verbs are counted from here on, so whatever the insertion did does not matter.
  const std::size_t before = verbs();
  choose({L"OLEOPEN"});
  EXPECT_EQ(verbs(), before + 1);
  type({twice});
  EXPECT_EQ(verbs(), before + 2);
  // With layer 0 locked, both ways are tried once more. The count stays at two, and the command
  // says why.
  type({L"-LAYER", L"LOCK", L"0", L"", twice});
  choose({L"OLEOPEN"});
  EXPECT_EQ(verbs(), before + 2);
  EXPECT_NE(shown().find(L"锁定"), std::wstring::npos);
}

// One that came without a picture gets that of its new class.
TEST_F(OleObjects, AreConvertedAndTakenBack) {
  OleItemRecord bare;
  bare.type = OT_EMBEDDED;
  bare.contents = {'a'};
  const std::vector<BYTE> bytes = bare.toBytes();
  // Serialize() expects the length first and then that many bytes, so the record is written in
  // this form.
  const auto size = static_cast<DWORD>(bytes.size());
  CMemFile file;
  file.Write(&size, sizeof size);
  file.Write(bytes.data(), bytes.size());
  // Writing left the position at the end, where the archive would find nothing to read.
  file.SeekToBegin();
  CArchive archive(&file, CArchive::load);
  insertFile(kNotes);
  frame()->getOleClientItem()->Serialize(archive);
  SIZE extent;
  // The record carries no picture, so there is no extent to give. Converting supplies one, and U
  // has to bring back the item without it.
  EXPECT_FALSE(frame()->getOleClientItem()->GetExtent(&extent));
  choose({L"OLECONVERT", L"!click ok"});
  EXPECT_TRUE(frame()->getOleClientItem()->GetExtent(&extent));
  type({L"U"});
  EXPECT_FALSE(frame()->getOleClientItem()->GetExtent(&extent));
}

TEST_F(OleObjects, AreMadeOfDroppedFiles) {
  auto* drop = dynamic_cast<CVrOleDropFileInteractive*>(
      CVrSystem::instance()->vrNamedObjects()->get(CVrOleDropFileInteractive::kName));
  // Null if nothing stands under this name or if it is of another type, so it is checked before
  // use.
  ASSERT_TRUE(drop);
  EXPECT_TRUE(drop->dropFile(kNotes));
  EXPECT_EQ(entityCount(), 1);
  // Dropping a file embeds it without opening it, unlike a double click on the finished object.
  EXPECT_EQ(host.machine.calls.count(L"DoVerb"), 0u);
}

TEST_F(OleObjects, ArePastedAsTheyWereCopied) {
  insertFile(kNotes);
  // Scaled away from the natural 3.53 mm, so that a paste that lost the scale would show below.
  choose({L"OLESCALE", L"!set 42753 0.5", L"!click ok"});
  const KxArray<std::uint8_t> data = frame()->itemData();
  choose({L"COPYCLIP"});
  type({L"NEW", L"PASTECLIP", L"100,100"});
  ASSERT_EQ(entityCount(), 1);
  EXPECT_EQ(frame()->itemData(), data);
  EXPECT_NEAR(textHeight(), 0.5, 1e-6);
  EXPECT_EQ(frame()->position().lowerLeft, KxGePoint3d(100, 100, 0));
}

// Two rows of links, as they are painted: black on white, and white where one is chosen.
TEST_F(OleObjects, AreListedWithTheirSourcesShortened) {
  // Sixty letters make the path too long for its column, so the row shows the end of the folder's
  // name and the file.
  const std::wstring folder = L"C:\\" + std::wstring(60, L'f');
  host.machine.files.makeFolder(folder);
  host.machine.files.replace(folder + L"\\far.txt", "far");
  insertLink();
  type({L"INSERTOBJ", L"!click 102", (L"!set 104 " + folder + L"\\far.txt").c_str(), L"!click 105",
        L"!click ok"});
  std::vector<Drawn> drawn;
  // The list is painted while the dialog is up, as its windows are there only until it is
  // cancelled. Each dialog entry replaces what was drawn before, and the last painting remains.
  host.machine.transcript.listeners.push_back([&](const Transcript::Entry& entry) {
    if (entry.channel != Channel::Dialog) return;
    const HWND list = GetDlgItem(host.machine.windows.topLevel().front(), IDC_EL_LINKSLISTBOX);
    SendMessageW(list, WM_PAINT, 0, 0);
    if (const auto window = host.machine.windows.find(list); window && window->picture)
      drawn = window->picture->drawn;
  });
  type({L"OLELINKS", L"!click cancel"});
  std::wstring rows;
  for (const Drawn& element : drawn)
    if (element.shape == Drawn::Text) rows += text::format(L"%s %06x|", element.text, element.color);
  // The first row is 41 characters long: 20 for the path with its colour and bar, 12 for the type,
  // and 9 for the update without a bar. It is the chosen one and therefore white.
  EXPECT_EQ(rows.substr(0, 41), L"C:\\notes.txt ffffff|文本文件 ffffff|自动 ffffff");
  EXPECT_NE(rows.find(L"ff...\\far.txt 000000|"), std::wstring::npos) << text::toUtf8(rows);
}

class PastedTexts : public OleObjects {
 protected:
  static void copy(std::wstring_view text) {
    const std::string bytes = text::toUtf16Bytes(text);
    COleDataSource source;
    source.CacheData(CF_UNICODETEXT, {bytes.begin(), bytes.end()});
    source.SetClipboard();
    // The source ends with this function, so its data are handed over to the clipboard for good
    // before that.
    COleDataSource::FlushClipboard();
  }
};

TEST_F(PastedTexts, ReadAsTheyWereCopied) {
  // Braces and the backslash mean something in the contents of an MText, so each gets a backslash
  // in front. Both kinds of line break, with and without \r, become \\P.
  copy(L"a{b}\\c\r\nd\ne");
  // The height of 7 typed here is the one that the pasted texts are expected to take over.
  type({L"TEXT", L"0,50", L"7", L"0", L"tall", L""});
  // The second paste shows that the first one left the clipboard as it was.
  for (int times = 0; times < 2; ++times) {
    type({L"PASTECLIP", L"10,10"});
    const auto text = newest<KxDbMText>();
    ASSERT_TRUE(text);
    EXPECT_EQ(text->contents(), L"a\\{b\\}\\\\c\\Pd\\Pe");
    EXPECT_EQ(text->textHeight(), 7);
    // The frame is five per cent wider than its longest line, which leaves the lines room not to
    // wrap.
    EXPECT_NEAR(text->width(), 1.05 * text->actualWidth(), 1e-9);
  }
}

}  // namespace
