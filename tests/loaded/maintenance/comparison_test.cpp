/*
 * Drives the drawing comparison through its dialog and checks the lines that it draws: what is
 * only in the first half, only in the second, or in both gets a colour of its own. shownBy() gives
 * the transcript of just its own steps, and lines() turns the current drawing into a text that is
 * compared whole. The halves are selections or files, and the result goes into the drawing or into
 * a new file.
 */
#include "host/kxcore/documents.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "kxdb/database.h"
#include "kxdb/services.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/support/command_test.h"

namespace {

class Comparison : public CommandTest {
 protected:
  std::wstring shownBy(std::initializer_list<const wchar_t*> steps) {
    host.machine.transcript.clear();
    type(steps);
    return shown();
  }
  // Each line of the current drawing from the given one on, as "colour: from-to; " of its x.
  static std::wstring lines(int from) {
    std::wstring all;
    // Asks the working database and not the fixture's drawing, because some tests open another
    // file first.
    const KxDbObjectPointer<KxDbBlockTableRecord> space(
        kxdbHostApplicationServices()->workingDatabase()->currentSpaceId());
    const KxArray<KxDbObjectId> ids = space->entityIds();
    // from counts entities of every kind, although only lines are written out: in a drawing of a
    // line, a text and a ray, 2 starts at the ray, which adds nothing.
    for (int i = from; i < ids.length(); ++i)
      if (const KxDbObjectPointer<KxDbLine> line(ids[i]); line)
        all += text::format(L"%d: %g-%g; ", line->color().colorIndex(), line->startPoint().x,
                            line->endPoint().x);
    return all;
  }
};

TEST_F(Comparison, OfTwoSelectionsIsDrawnWhereTheUserWantsIt) {
  type({L"line 0,0 2,0", L"", L"line 11,5 13,5", L""});
  type({L"ocmp", L"!click 45062", L"1,0", L"", L"0,0", L"!click 45065", L"12,5", L"", L"10,5", L"!click ok",
        L"100,0"});
  // Measured from their base points 0,0 and 10,5, the lines reach from 0 to 2 and from 1 to 3.
  // Placed at 100, that leaves 100-101 to the first, 102-103 to the second and 101-102 to both.
  EXPECT_EQ(lines(2), L"2: 100-101; 1: 102-103; 8: 101-102; ");
  type({L"u"});
  EXPECT_EQ(entityCount(), 2);
  type({L"ocmp", L"!click 45062", L"!esc"});
  EXPECT_EQ(entityCount(), 2);
  const std::wstring files = shownBy({L"ocmp", L"!click 45054", L"!esc"});
  EXPECT_NE(files.find(L"45069: [x]", files.find(L"45054: [x]")), std::wstring::npos);
  EXPECT_NE(shownBy({L"ocmp", L"!click ok", L"!click ok", L"!esc"}).find(L"No object selected"),
            std::wstring::npos);
}

TEST_F(Comparison, FindsItsFilesAndSaysWhatItLeftOut) {
  type({L"line 0,0 2,0", L"", L"-text 0,0 1", L"", L"Note", L"ray 0,0 1,1"});
  ASSERT_EQ(drawing.database->saveAs(L"C:\\a.dwg"), Kstx::eOk);
  const std::wstring look = shownBy({L"ocmp", L"!click 45054", L"!click 45058", L"!set 1152 a", L"!click ok",
                                     L"!set 45060 C:\\a", L"!click ok", L"100,0"});
  EXPECT_NE(look.find(L"ok: Open"), std::wstring::npos) << look;
  // Both sides are a.dwg, so its one ray and its one text count twice.
  EXPECT_NE(look.find(L"未比较的对象: 2 RAY, 2 TEXT\n"), std::wstring::npos) << look;
  EXPECT_EQ(lines(2), L"8: 100-102; ");
}

TEST_F(Comparison, OfTwoFilesGoesIntoANewOneThatReplacesTheOldWhole) {
  type({L"line 0,0 2,0", L""});
  ASSERT_EQ(drawing.database->saveAs(L"C:\\a.dwg"), Kstx::eOk);
  type({L"line 5,0 6,0", L""});
  ASSERT_EQ(drawing.database->saveAs(L"C:\\b.dwg"), Kstx::eOk);
  host.machine.files.replace(L"C:\\out.dwg", "old");
  const auto compare = [&](const wchar_t* second) {
    return shownBy({L"ocmp", L"!click 45054", L"!set 45057 C:\\a.dwg",
                    text::format(L"!set 45060 %s", second).c_str(), L"!click 45068", L"!set 45072 C:\\out",
                    L"!click ok", L"!click yes"});
  };
  host.machine.files.replace(L"C:\\broken.dwg", "nothing");
  EXPECT_NE(compare(L"C:\\broken.dwg").find(L"C:\\broken.dwg."), std::wstring::npos);
  std::string kept;
  host.machine.files.read(L"C:\\out.dwg", kept);
  EXPECT_EQ(kept, "old");

  // The old file keeps its name until the new one is whole: a session may end at any moment.
  host.machine.files.failNth(Files::Operation::Write, 1);
  EXPECT_NE(compare(L"C:\\b.dwg").find(L"Cannot write C:\\out.dwg."), std::wstring::npos);
  host.machine.files.read(L"C:\\out.dwg", kept);
  EXPECT_EQ(kept, "old");
  // A failure at the renaming, too, must leave the old file in place.
  host.machine.files.failNth(Files::Operation::Rename, 1);
  EXPECT_NE(compare(L"C:\\b.dwg").find(L"Cannot write C:\\out.dwg."), std::wstring::npos);
  host.machine.files.read(L"C:\\out.dwg", kept);
  EXPECT_EQ(kept, "old");

  compare(L"C:\\b.dwg");
  host.documents.openDocumentFile(L"C:\\out.dwg");
  EXPECT_EQ(lines(0), L"1: 5-6; 8: 0-2; ");
}

TEST_F(Comparison, KeepsItsStylesInTheDrawing) {
  type({L"line 0,0 2,0", L"", L"line 0,9 1,9", L""});
  type({L"ocmp", L"!click 45070", L"!set 45041 绿", L"!click ok", L"!esc"});
  const auto compare = [&] {
    type({L"ocmp", L"!click 45062", L"1,0", L"", L"0,0", L"!click 45065", L"0.5,9", L"", L"0,9", L"!click ok",
          L"50,0"});
    return lines(2);
  };
  // The first line alone goes on from 1 to 2, which is 51-52 here. It has colour 3, the green set
  // above, and not 2 as in the first test.
  EXPECT_EQ(compare(), L"3: 51-52; 8: 50-51; ");
  type({L"u"});
  ASSERT_EQ(drawing.database->saveAs(L"C:\\styles.dwg"), Kstx::eOk);
  // drawing isn't used from here on; compare() works on whatever document is open.
  host.documents.close(drawing);
  host.documents.openDocumentFile(L"C:\\styles.dwg");
  EXPECT_EQ(compare(), L"3: 51-52; 8: 50-51; ");
}

}  // namespace
