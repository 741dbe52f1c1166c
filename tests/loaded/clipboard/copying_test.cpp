/*
 * Types copy, cut and paste commands into a host and compares the drawing with what should have
 * arrived. Most checks read the drawing as short text: lines() gives the ends of its lines without
 * their height, and kinds() gives the types of its objects in order. The first group covers where
 * objects land, what is left out, and what remains when a step fails or is given up. The second
 * group starts from objects that depend on each other and checks that those ties hold in the
 * copies. Steps within a test build on one another, so their order matters.
 */
#include "afx/ole_data.h"
#include "host/kxcore/selection.h"
#include "host/kxdb/named_objects.h"
#include "kxdb/attribute.h"
#include "kxdb/block_reference.h"
#include "kxdb/layer.h"
#include "kxdb/round_dimensions.h"
#include "kxdb/table.h"
#include "kxdb/viewport.h"
#include "platform/machine/clipboard.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tests/loaded/clipboard/clipboard_test.h"
#include "tests/support/contents.h"
#include "tests/support/full_disk.h"

namespace {

class CopyingTest : public ClipboardTest {};

TEST_F(CopyingTest, CutsNothingThatTheClipboardCannotKeep) {
  host.machine.memory.shared.set(host.machine.files.real(L"C:\\shared"));
  type({L"line 0,0 5,5", L"", L"copyclip last", L"", L"line 7,7 9,9", L""});
  {
    // The limit holds only to the closing brace, so the paste below has room again.
    const FullDisk full(200'000);  // enough for the drawing, but not for its pictures
    type({L"cutclip last", L""});
  }
  EXPECT_EQ(lines(), L"0,0-5,5 7,7-9,9 ");
  EXPECT_NE(shown().find(L"剪贴板无法使用"), std::wstring::npos);
  // The failed cut must neither erase the line nor spoil the earlier copy, so the first line is
  // what comes back.
  type({L"pasteorig"});
  EXPECT_EQ(lines(), L"0,0-5,5 7,7-9,9 0,0-5,5 ") << "what was copied before";
}

TEST_F(CopyingTest, PutsObjectsWhereTheUserPointsInHisCoordinates) {
  // Both lines are copied with their lower left corner, 10,10, as base. At 50,50 the first
  // therefore starts there and the second 5 above. In the last but one case the base point 10,0 is
  // the right end of the lower line: doubled and turned by 90 degrees it lies 0,20 from the start,
  // which so comes to 50,30.
  const struct {
    std::vector<const wchar_t*> steps;
    const wchar_t* lines;
  } cases[] = {
      {{L"pasteclip", L"50,50"}, L"50,50-60,50 50,55-60,55 "},
      {{L"ucs z 90", L"pasteclip", L"50,50"}, L"-50,50--50,60 -55,50--55,60 "},
      {{L"pasteclip", L"scale", L"2", L"50,50"}, L"50,50-70,50 50,60-70,60 "},
      {{L"pasteclip", L"rotate", L"90", L"50,50"}, L"50,50-50,60 45,50-45,60 "},
      // What was picked on the objects stays under the cursor.
      {{L"pasteclip", L"basepoint", L"10,0", L"scale", L"2", L"rotate", L"90", L"50,50"},
       L"50,30-50,50 40,30-40,50 "},
      {{L"pasteclip", L"!esc"}, L""},
  };
  type({L"line 10,10 20,10", L"", L"line 10,15 20,15", L"", L"copyclip", L"all", L"", L"erase", L"all", L""});
  for (const auto& c : cases) {
    for (const wchar_t* step : c.steps) host.machine.user.does(step);
    // The steps are already queued; this call only runs them.
    type({});
    EXPECT_EQ(lines(), c.lines) << text::toUtf8(c.steps.back());
    // Each case must begin with an empty drawing and world coordinates, since the next "ucs z 90"
    // would otherwise add to the last one.
    type({L"erase", L"all", L"", L"ucs world"});
  }
}

TEST_F(CopyingTest, TakesAllOfTheSpaceInWhichTheUserWorks) {
  type({L"line 10,10 20,10", L"", L"layout", L"line 5,5 9,5", L"", L"copylink", L"new", L"", L"pasteclip",
        L"5,5"});
  // The line is 4 long, so it is the one of the layout and not that of the model. It moves by the
  // full 5,5, from 5,5 to 10,10, and not with its corner to that point.
  EXPECT_EQ(lines(), L"10,10-14,10 ") << "it hangs at the insertion base";
  type({L"erase all", L"", L"ucs 3,3", L"line 2,2 7,2", L"", L"copylink", L"new", L"", L"pasteclip 0,0"});
  // In the moved coordinate system 2,2 is 5,5 in the world. Pasting at 0,0 leaves it there, so the
  // base doesn't follow the user's origin.
  EXPECT_EQ(lines(), L"5,5-10,5 ");
}

TEST_F(CopyingTest, MakesNoPictureOfABlockThatTakesLongToDraw) {
  // Each block holds 15 references to the one before, so the circles to draw grow from 1 to 15,
  // 225 and 3375. Only the last count is past the 3000 below and goes without a picture.
  constexpr int kEach = 15;
  type({L"circle 0,0 1"});
  int drawn = 1;
  for (const wchar_t* name : {L"a", L"b", L"c", L"d"}) {
    type({L"block", name, L"0,0", L"all", L"", L"copyclip", L"last", L""});
    EXPECT_EQ(host.machine.clipboard.contents.contains(CF_ENHMETAFILE), drawn < 3000) << drawn;
    // Starts at 1 because making the block has left one reference in the drawing already.
    for (int i = 1; i < kEach; ++i) type({L"insert", name, L"0,0"});
    drawn *= kEach;
  }
}

TEST_F(CopyingTest, KeepsTheirFormInAnyCoordinateSystem) {
  // The user's x axis points along the world's y axis here, so 20,0 lies 20 above the origin 5,5,
  // and the copy starts at 5,25.
  type({L"ucs 5,5", L"ucs z 90", L"line 0,0 10,0", L"", L"copyclip", L"all", L"", L"pasteclip", L"20,0"});
  EXPECT_EQ(lines(), L"5,5-5,15 5,25-5,35 ");
  type({L"u"});
  EXPECT_EQ(lines(), L"5,5-5,15 ");
  // The paste has to come back at the same place, so undoing and redoing must treat it as one
  // step.
  type({L"redo"});
  EXPECT_EQ(lines(), L"5,5-5,15 5,25-5,35 ");
}

TEST_F(CopyingTest, LeavesTheirHeightWhateverTheElevation) {
  type({L"line 10,10 20,10", L"", L"setvar", L"ELEVATION", L"7", L"copyclip", L"all", L"",
        L"pasteclip 50,10"});
  EXPECT_EQ(lines(), L"10,10-20,10 50,10-60,10 ");
  // lines() shows no heights, so a copy lifted to the elevation of 7 would pass the check above.
  EXPECT_EQ(all<KxDbLine>().back()->startPoint().z, 0) << shown();
}

TEST_F(CopyingTest, TakesViewportsFromPaperToPaper) {
  type({L"layout", L"mview 10,10 30,20", L"line 10,10 20,10", L"", L"copyclip", L"all", L"",
        L"pasteclip 50,10"});
  const auto viewports = all<KxDbViewport>();
  ASSERT_EQ(viewports.size(), 2U) << shown();
  // The lower left corner goes from 10,10 to 50,10, so the centre 20,15 moves by 40 to 60,15.
  EXPECT_EQ(place(viewports[1]->centerPoint()), L"60,15");
  // Two viewports of one sheet must not share a number, so the copy can't simply keep its own.
  EXPECT_NE(viewports[1]->number(), viewports[0]->number());
  EXPECT_EQ(lines(), L"10,10-20,10 50,10-60,10 ");
  type({L"model", L"pasteclip 0,0"});
  EXPECT_EQ(lines(), L"0,0-10,0 ");
  EXPECT_EQ(entityCount(), 1) << "there is no paper";
}

TEST_F(CopyingTest, LeavesViewportsOutOfABlock) {
  // The viewport is all that was copied, so no block is left to make and the count stays 1.
  type({L"layout", L"mview 10,10 30,20", L"copyclip", L"all", L"", L"pasteblock"});
  EXPECT_EQ(entityCount(), 1) << shown();
  type({L"line 10,10 20,10", L"", L"copyclip", L"all", L"", L"pasteblock 50,10"});
  // Counts what the block of the newest reference holds, which is where a viewport would show up.
  const auto partsOfLast = [&] {
    const KxDbObjectId block = all<KxDbBlockReference>().back()->blockTableRecord();
    return KxDbObjectPointer<KxDbBlockTableRecord>(block)->entityIds().length();
  };
  EXPECT_EQ(partsOfLast(), 1);
  // Viewport, line and first reference are copied, of which two may go into the block. The locked
  // layer must not keep the new reference out.
  type({L"copyclip", L"all", L"", L"-layer lock 0", L"", L"pasteblock 90,10"});
  EXPECT_EQ(all<KxDbBlockReference>().size(), 2U) << shown();
  EXPECT_EQ(partsOfLast(), 2) << "the line and the other reference";
}

TEST_F(CopyingTest, LeavesNothingOfAPasteThatIsGivenUp) {
  host.machine.files.replace(L"C:\\list.csv", "a,b\n1,2\n");
  // Gives the copy much that brings records of its own along: a linked table, a group, a layer, a
  // block and a dimension. Any of these could stay behind when the paste is given up.
  type({L"table 0,100 2 2", L"table link last A1:B2 prices C:\\list.csv", L"named group Pair", L"last", L"",
        L"-layer make Walls", L"", L"circle 0,0 1", L"block", L"lamp", L"0,0", L"last", L"",
        L"dimlinear 0,0 100,0 50,-15", L"copyclip all", L""});
  // The second round pastes into a new drawing that lacks those records, so they would have to be
  // added first and taken out again.
  for (const bool isElsewhere : {false, true}) {
    if (isElsewhere) type({L"new", L"table 0,100 2 2"});
    const std::size_t before = all<KxDbEntity>().size();
    // Leaves a circle that can be redone. A paste that is given up must not cost the user this
    // redo, which is tried after each one.
    type({L"circle 5,5 1", L"u"});
    const std::string contents = contentsOf(open());
    for (const auto& steps : {std::initializer_list<const wchar_t*>{L"pasteclip", L"!esc"},
                              {L"pasteblock", L"!esc"},
                              {L"table link 0,100 A1:B2", L"list", L"!esc"}}) {
      type(steps);
      // Compares the whole contents, since a leftover record wouldn't change the number of
      // objects.
      EXPECT_EQ(contentsOf(open()), contents) << text::toUtf8(*steps.begin());
      type({L"redo"});
      EXPECT_EQ(all<KxDbEntity>().size(), before + 1) << text::toUtf8(*steps.begin()) << '\n' << shown();
      // Takes the circle out again, so that the next steps start from the same contents and redo.
      type({L"u"});
    }
  }
}

TEST_F(CopyingTest, LeavesTheLayerThatIsChosenBeforeAPasteIsGivenUp) {
  // Walls reaches the new drawing only with the objects being pasted. It is made current during
  // the paste, so giving up must leave it while Doors goes.
  type({L"-layer make Doors", L"", L"line 0,0 5,0", L"", L"-layer make Walls", L"", L"line 0,5 5,5", L"",
        L"copyclip all", L"", L"new", L"pasteclip", L"'setvar clayer Walls", L"!esc", L"line 0,0 9,0", L""});
  const auto layer = [](const wchar_t* name) { return recordNamed(open(), KxDbLayerTable::desc(), name); };
  EXPECT_FALSE(layer(L"Walls").isNull());
  EXPECT_EQ(all<KxDbLine>().back()->layerId(), layer(L"Walls"));
  EXPECT_TRUE(layer(L"Doors").isNull()) << "which nothing uses";
}

TEST_F(CopyingTest, SaysWhereTheDrawingHasAnotherBlockOfTheName) {
  const auto says = [&](std::initializer_list<const wchar_t*> steps) {
    // Searches only what is shown from here on, so a notice of an earlier call can't count.
    const std::size_t before = shown().size();
    type(steps);
    return shown().find(L"The drawing has another block lamp already", before) != std::wstring::npos;
  };
  type({L"circle 0,0 1", L"block", L"lamp", L"0,0", L"all", L"", L"copyclip all", L""});
  // The copied block and the one in the drawing are the same, so there is nothing to tell.
  EXPECT_FALSE(says({L"pasteclip 50,50"}));
  EXPECT_FALSE(says({L"new", L"pasteclip 50,50"}));
  // This lamp has a circle of radius 2 instead of 1, so the names agree but the contents don't.
  EXPECT_TRUE(says({L"new", L"circle 0,0 2", L"block", L"lamp", L"0,0", L"all", L"", L"pasteclip 50,50"}));
}

TEST_F(CopyingTest, KnowsABlockThatNamesTheSheetOnAnotherSheet) {
  // The field shows the current layout, so its text changes between sheets A and B although the
  // block stays the same. Comparing the shown text would report another block.
  type({L"field", L"!set 40071 其他", L"!set 40072 系统变量", L"!set 40133 ctab", L"ok", L"0,0"});
  type({L"block", L"title", L"0,0", L"all", L"", L"layout A", L"insert title", L"0,0", L"copyclip all", L""});
  type({L"layout B", L"pasteclip 0,0"});
  EXPECT_EQ(entityCount(), 1) << shown();
  EXPECT_EQ(shown().find(L"another block"), std::wstring::npos) << shown();
}

TEST_F(CopyingTest, PutsInWhatWasCopiedWhateverHasBecomeOfItsBlock) {
  type({L"line 0,0 10,0", L"", L"copybase 0,0 all", L"", L"erase all", L"", L"pasteblock 50,0"});
  type({L"-refedit 55,0", L"ok", L"", L"", L"scale 55,0", L"", L"50,0 2", L"refclose", L"", L"!click ok"});
  type({L"pasteclip 100,0"});
  EXPECT_EQ(lines(), L"100,0-110,0 ") << shown();
}

TEST_F(CopyingTest, PutsObjectsOnALockedLayerToo) {
  type({L"line 10,10 20,10", L"", L"copyclip", L"all", L"", L"-layer lock 0", L""});
  type({L"pasteclip", L"basepoint", L"10,0", L"50,50"});
  // The right end was chosen as base point, so that end comes to 50,50 and the line starts at
  // 40,50.
  EXPECT_EQ(lines(), L"10,10-20,10 40,50-50,50 ");
  type({L"pasteclip", L"basepoint", L"!esc"});
  EXPECT_EQ(entityCount(), 2) << "what was shown on the way is gone";
}

TEST_F(CopyingTest, CutsOnlyWhatIsOnTheClipboard) {
  type({L"line 10,10 20,10", L""});
  host.machine.clipboard.isTaken = true;
  type({L"cutclip", L"all", L""});
  EXPECT_EQ(lines(), L"10,10-20,10 ") << "another program has the clipboard";
  host.machine.clipboard.isTaken = false;
  // Fails a single write, so the same command succeeds when it is given again below.
  host.machine.files.failNth(Files::Operation::Write, 1);
  type({L"cutclip", L"all", L""});
  EXPECT_EQ(lines(), L"10,10-20,10 ") << "the disk is full";
  type({L"cutclip", L"all", L""});
  EXPECT_EQ(lines(), L"");
  type({L"pasteclip", L"0,0"});
  EXPECT_EQ(lines(), L"0,0-10,0 ");
  // The cut also erased a line, at 10,10. Only the pasted one may return, because the later erase
  // replaces what can be brought back.
  type({L"erase", L"all", L"", L"oops"});
  EXPECT_EQ(lines(), L"0,0-10,0 ") << "only what the last command erased";
  type({L"erase", L"all", L"", L"-layer lock", L"0", L"", L"oops"});
  EXPECT_EQ(lines(), L"");
  EXPECT_NE(shown().find(L"该对象在锁定的图层上。"), std::wstring::npos) << shown();
  // The refusal above must not use up what was erased, or there would be nothing left to bring
  // back after unlocking.
  type({L"-layer unlock", L"0", L"", L"oops"});
  EXPECT_EQ(lines(), L"0,0-10,0 ");
}

TEST_F(CopyingTest, LeavesDimensionsOfASheetWithWhatTheyShow) {
  const auto newestValue = [&] { return std::wstring(all<KxDbDimension>().back()->shownText().view()); };
  // The viewport is 100 high and shows 200, so the model appears at half size: the line from 0 to
  // 40 lies on the sheet from 40 to 60. The dimension spans 20 there and shows 40.00.
  type({L"line 0,0 40,0", L"", L"layout", L"mview 0,0 100,100", L"mspace", L"zoom c 20,0 200", L"pspace",
        L"dimlinear 40,50 60,50 50,20"});
  EXPECT_EQ(newestValue(), L"40.00");
  // Where a copy arrives there may be no such viewport to measure through. A dimension that
  // measured afresh would show 20, so the shown value has to come along.
  for (const wchar_t* copy : {L"copylink", L"copyclip all"})
    for (const wchar_t* space : {L"layout", L"model"}) {
      type({L"layout", copy, L"", space, L"pasteclip 0,0"});
      EXPECT_EQ(newestValue(), L"40.00") << text::toUtf8(copy) << " to " << text::toUtf8(space);
    }
}

// A line with its dimension, a table with a formula and a block with an attribute.
class RelatedObjectsTest : public ClipboardTest {
 protected:
  RelatedObjectsTest() {
    type({L"attdef", L"name", L"Whose?", L"nobody", L"", L"5,5", L"2", L"block", L"sign", L"0,0", L"all",
          L""});
    // The dimension is given the very ends of the line, which ties it to the line, and
    // expectRelated() relies on this.
    type({L"erase", L"all", L"", L"line 20,20 60,20", L"", L"dimaligned 20,20 60,20 40,30"});
    type({L"table 0,100 2 2", L"table write", L"last", L"A1", L"2.5", L"table write", L"last", L"A2",
          L"=A1*2"});
    type({L"insert", L"sign", L"80,20", L"me", L"copybase", L"0,0", L"all", L""});
  }

  // Lists the types in drawing order, so that an object lost, added or put elsewhere in the order
  // changes the text.
  std::wstring kinds() const {
    std::wstring all;
    for (const auto* entity : this->all<KxDbEntity>()) all += std::wstring(entity->isA()->dxfName()) + L" ";
    return all;
  }

  // Lets the next command take exactly this object with "previous".
  void choose(const KxDbEntity& entity) { host.selection.previous = {entity.objectId()}; }

  // Of the objects that were pasted last, at this distance from where the first ones were.
  void expectRelated(const KxGeVector3d& way) {
    // Takes the newest of each type, so the originals may be in the same drawing. It moves the
    // line and rewrites a cell to see whether the dimension and the formula follow, which adds two
    // steps to be undone.
    const KxDbLine& line = *all<KxDbLine>().back();
    const KxDbAlignedDimension& dimension = *all<KxDbAlignedDimension>().back();
    const KxDbTable& table = *all<KxDbTable>().back();
    EXPECT_EQ(place(line.startPoint()), place(KxGePoint3d{20, 20, 0} + way));
    choose(line);
    type({L"move previous", L"", L"0,0 0,5"});
    EXPECT_EQ(place(dimension.xLine2Point()), place(line.endPoint()));
    EXPECT_EQ(table.textString(1, 0), L"5");
    choose(table);
    // A2 is A1*2, so it goes from 5 to 8. A formula still bound to another table would stay at 5.
    type({L"table write", L"previous", L"A1", L"4"});
    EXPECT_EQ(table.textString(1, 0), L"8");
    const KxDbBlockReference& sign = *all<KxDbBlockReference>().back();
    EXPECT_EQ(place(sign.position()), place(KxGePoint3d{80, 20, 0} + way));
    EXPECT_EQ(KxDbObjectPointer<KxDbAttribute>(sign.attributeIds()[0])->textString(), L"me");
  }

  static void expectNothingUnused() {
    KxArray<KxDbObjectId> unused =
        KxDbObjectPointer<KxDbBlockTable>(open().symbolTableId(KxDbBlockTable::desc()))->recordIds();
    // Purging leaves in the array only those blocks that nothing refers to, so an empty one means
    // that the paste left no stray block.
    open().purge(unused);
    EXPECT_TRUE(unused.isEmpty());
  }
};

TEST_F(RelatedObjectsTest, StayTogetherInTheirDrawing) {
  const std::wstring before = kinds();
  type({L"pasteclip", L"300,0"});
  EXPECT_EQ(kinds(), before + before);
  expectRelated({300, 0, 0});
  expectNothingUnused();
  // Two of these undo the move and the cell that expectRelated() changed, the third the paste.
  type({L"u", L"u", L"u"});
  EXPECT_EQ(kinds(), before);
}

TEST_F(RelatedObjectsTest, StayTogetherInAnotherDrawingAlsoWhenItIsOpenedAgain) {
  const std::wstring before = kinds();
  type({L"new", L"", L"pasteclip", L"300,0"});
  EXPECT_EQ(kinds(), before);
  expectNothingUnused();
  // Only ties that are written to the file survive closing, so the checks after opening can't be
  // met by what was still in memory.
  type({L"saveas", L"C:\\other.dwg", L"", L"close"});
  ASSERT_EQ(host.documents.openDocumentFile(L"C:\\other.dwg"), Kstx::eOk);
  expectRelated({300, 0, 0});
  // The clipboard still has what was first copied, so the table must show 5 again although the one
  // pasted before now shows 8.
  type({L"pasteclip", L"0,200"});
  expectRelated({0, 200, 0});
}

TEST_F(RelatedObjectsTest, AreForgottenByDimensionsAndLeadersThatAreCopiedWithoutThem) {
  type({L"mleader 60,20 30,50", L"", L"80,80", L"note"});
  // Chooses the dimension and the leader but not the line at which both point, so their ties have
  // no target in the new drawing.
  host.selection.previous = {all<KxDbAlignedDimension>()[0]->objectId(), newest()};
  type({L"copybase", L"0,0", L"previous", L"", L"new", L"pasteclip", L"0,0", L"list all", L""});
  EXPECT_EQ(kinds(), L"DIMENSION MULTILEADER ");
  EXPECT_EQ(shown().find(L"follows other objects"), std::wstring::npos) << shown();
}

TEST_F(RelatedObjectsTest, KeepTheirCoordinatesOrStayOneBlock) {
  type({L"pasteorig"});
  EXPECT_EQ(all<KxDbLine>().size(), 1U) << "nothing goes back to where it came from";
  EXPECT_NE(shown().find(L"PASTECLIP"), std::wstring::npos) << "and the user hears of it";
  type({L"erase", L"all", L"", L"attdef", L"name", L"Whose?", L"nobody", L"", L"5,5", L"2"});
  type({L"copybase", L"0,0", L"all", L"", L"erase", L"all", L""});
  // The definition stands at 5,5 with height 2. Doubled and put at 100,100, it gives an attribute
  // at 110,110 with height 4. The last answer is its value.
  type({L"pasteblock", L"scale", L"2", L"100,100", L"mine"});
  const KxDbBlockReference& block = *all<KxDbBlockReference>().at(0);
  const KxDbObjectPointer<KxDbAttribute> text(block.attributeIds().last());
  EXPECT_EQ(text->textString(), L"mine");
  EXPECT_FALSE(text->isInvisible());
  EXPECT_EQ(place(text->position()), L"110,110");
  EXPECT_EQ(text->height(), 4);
}

}  // namespace
