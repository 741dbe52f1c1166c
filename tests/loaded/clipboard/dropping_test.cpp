/*
 * Plays drags from beginning to end and checks what the drop leaves in the drawing. A "!carry"
 * step picks up chosen objects, a file or a text, "!over" moves it to a pixel of the view, and
 * "!letgo" drops it, while "!giveup" ends the drag without a drop. Expected places come from
 * under(), which turns the same pixels into world points. Several tests end with an undo, because
 * a drop has to be one step of its own.
 */
#include "host/kxcore/documents.h"
#include "kxcore/coordinates.h"
#include "kxdb/block_reference.h"
#include "kxdb/mtext.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "tests/loaded/clipboard/clipboard_test.h"

namespace {

class DroppingTest : public ClipboardTest {
 protected:
  // Where the user sees a pixel of the view.
  static KxGePoint3d under(int x, int y) { return vrtfPixel2Wcs(x, y, nullptr, nullptr); }
};

TEST_F(DroppingTest, MovesOrCopiesTheChosenObjectsAsOneStep) {
  // The turned coordinate system would show up any mix of the user's and the world's directions,
  // as the expected way is in world coordinates.
  type({L"ucs z 30", L"line 100,100 150,100", L"", L"select all", L""});
  const std::wstring before = lines();
  const KxGeVector3d way = under(400, 300) - under(200, 200);
  const KxGePoint3d start = all<KxDbLine>()[0]->startPoint();
  // Passes over a second point, so that moving by each stage and moving from the start to the end
  // can be told apart.
  type({L"!carry chosen 200 200", L"!over 300 300", L"!over 400 300", L"!letgo"});
  EXPECT_EQ(place(all<KxDbLine>()[0]->startPoint()), place(start + way));
  type({L"u"});
  EXPECT_EQ(lines(), before);
  // With ctrl the objects are copied. The first line stays and the copy, which is the newer, lies
  // where the move had put it.
  type({L"select all", L"", L"!carry chosen 200 200", L"!over ctrl 400 300", L"!letgo"});
  ASSERT_EQ(all<KxDbLine>().size(), 2U);
  EXPECT_EQ(place(all<KxDbLine>()[1]->startPoint()), place(start + way));
}

TEST_F(DroppingTest, BringsChosenObjectsIntoAnotherDrawing) {
  // The new drawing opens in the middle of the drag, so the line is taken from one drawing and
  // dropped on another.
  type({L"line 100,100 150,100", L"", L"select all", L"", L"!carry chosen 200 200", L"!over 300 300", L"new",
        L"!over 300 300", L"!letgo"});
  EXPECT_NE(host.documents.current(), &drawing);
  ASSERT_EQ(all<KxDbLine>().size(), 1U);
  EXPECT_EQ(place(all<KxDbLine>()[0]->startPoint()),
            place(KxGePoint3d{100, 100, 0} + (under(300, 300) - under(200, 200))));
  host.documents.activate(&drawing);
  // Between drawings the objects are copied, so the source must keep its line.
  EXPECT_EQ(lines(), L"100,100-150,100 ");
}

TEST_F(DroppingTest, FindsFilesFromWhereTheUserIs) {
  host.machine.files.makeFolder(L"C:\\start");
  // Makes ./ and ../ lead to different folders: C:\start, which has no such file, and C:\, where
  // the chair was saved.
  host.machine.files.startFolder = L"C:\\start";
  type({L"line 10,10 20,10", L"", L"saveas", L"C:\\chair.dwg", L"", L"new", L"!carry file ./chair.dwg"});
  EXPECT_NE(shown().find(L"There is no file C:\\start\\chair.dwg."), std::wstring::npos) << shown();
  EXPECT_TRUE(all<KxDbLine>().empty());
  type({L"!carry file ../chair.dwg", L"!over 300 300", L"!letgo"});
  EXPECT_EQ(all<KxDbLine>().size(), 1U);
}

TEST_F(DroppingTest, TellsOfADrawingThatCannotBeRead) {
  host.machine.files.replace(L"C:\\bad.dwg", "no drawing");
  type({L"!carry file C:\\bad.dwg", L"!over 300 300", L"!letgo"});
  EXPECT_EQ(entityCount(), 0);
  EXPECT_NE(shown().find(L"无法读取 C:\\bad.dwg"), std::wstring::npos) << shown();
}

TEST_F(DroppingTest, GivenUpDragsLeaveNothingOpen) {
  type({L"line 100,100 150,100", L"", L"select all", L"", L"!carry chosen 200 200", L"!over 300 300",
        L"!leave", L"!over 300 300", L"!giveup"});
  // If the drag that was given up had left its undo step open, both lines would fall into it and
  // one "u" would remove them together. Three lines less one leaves two.
  type({L"line 0,0 5,5", L"", L"line 0,0 6,6", L"", L"u"});
  EXPECT_EQ(all<KxDbLine>().size(), 2U) << "each later command is a step of its own";
}

TEST_F(DroppingTest, TakesADrawingApartButLeavesTheBlocksThatWereThere) {
  type({L"line 10,10 20,10", L"", L"saveas", L"C:\\chair.dwg", L"", L"new", L""});
  // Puts a block of the same name as the file into the drawing, which the drop has to work around.
  type({L"insert", L"chair", L"50,50"});
  type({L"!carry file C:\\chair.dwg", L"!over 300 300", L"!letgo"});
  // The drawing's origin goes to the pixel, so its line starts 10,10 from there. That the line is
  // found at all shows that it isn't inside a block.
  EXPECT_EQ(place(all<KxDbLine>().at(0)->startPoint()), place(under(300, 300) + KxGeVector3d{10, 10, 0}));
  const KxDbBlockReference& chair = *all<KxDbBlockReference>().at(0);
  // The drop needs no block afterwards, but clearing up must not take the one that the earlier
  // reference still uses.
  EXPECT_FALSE(chair.blockTableRecord().isErased());
  EXPECT_NE(shown().find(L"图形中已有块 chair"), std::wstring::npos) << shown();
  type({L"u"});
  EXPECT_TRUE(all<KxDbLine>().empty());
}

TEST_F(DroppingTest, PutsADrawingIntoTheOneOnWhichItFalls) {
  // The locked layer belongs to the drawing that receives the chair and must not keep the line
  // out.
  type({L"line 10,10 20,10", L"", L"saveas", L"C:\\chair.dwg", L"", L"new", L"-layer lock 0", L""});
  Document* const target = host.documents.current();
  type({L"!carry file C:\\chair.dwg", L"!over 300 300"});
  // Another drawing becomes current after the last move. The drop still belongs to the one under
  // the cursor, which has to become current again.
  host.documents.create();
  type({L"!letgo"});
  EXPECT_EQ(host.documents.current(), target);
  EXPECT_EQ(all<KxDbLine>().size(), 1U);
  EXPECT_TRUE(all<KxDbBlockReference>().empty());
  type({L"u"});
  EXPECT_TRUE(all<KxDbLine>().empty());
}

TEST_F(DroppingTest, KeepsAllThatIsDroppedWhileACommandRuns) {
  // The line command is still waiting for its second point during all three drops, so none may be
  // lost or replace the one before, nor be taken as its answer.
  type({L"line 100,100", L"!carry text one", L"!over 300 300", L"!letgo", L"!carry text two",
        L"!over 400 200", L"!letgo", L"!carry text three", L"!over 200 400", L"!letgo", L"150,100", L""});
  const auto texts = all<KxDbMText>();
  ASSERT_EQ(texts.size(), 3U);
  const struct {
    const wchar_t* contents;
    KxGePoint3d at;
  } dropped[] = {{L"one", under(300, 300)}, {L"two", under(400, 200)}, {L"three", under(200, 400)}};
  for (std::size_t i = 0; i < texts.size(); ++i) {
    EXPECT_EQ(texts[i]->contents(), dropped[i].contents);
    EXPECT_EQ(place(texts[i]->location()), place(dropped[i].at));
  }
  // Takes back a text and not the line, so the drops came into the drawing after the command had
  // ended.
  type({L"u"});
  EXPECT_EQ(all<KxDbMText>().size(), 2U) << "each is a step";
}

TEST_F(DroppingTest, PutsATextWhereItIsDropped) {
  type({L"!carry text a{b}", L"!over 300 300", L"!letgo"});
  const KxDbMText& text = *all<KxDbMText>().at(0);
  // Braces group formatting in such a text, so without the backslashes they would vanish from what
  // the user sees.
  EXPECT_EQ(text.contents(), L"a\\{b\\}");
  EXPECT_EQ(place(text.location()), place(under(300, 300)));
  EXPECT_EQ(text.textHeight(), open().textsize());
}

TEST_F(DroppingTest, AsksWithTheRightButton) {
  type({L"line 100,100 150,100", L"", L"select all", L""});
  // A drop with the right button does nothing until a choice is made, here the one that gives a
  // block. The line stays, so it was copied and not moved.
  type({L"!carry right chosen 200 200", L"!over 400 300", L"!letgo", L"!click 1000002"});
  EXPECT_EQ(all<KxDbBlockReference>().size(), 1U);
  EXPECT_EQ(all<KxDbLine>().size(), 1U);
}

}  // namespace
