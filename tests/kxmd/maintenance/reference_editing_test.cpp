/*
 * Edits block references and attached drawings in place by typing commands, then checks what the
 * edit did to the open drawing, to the block and to the files. Most scenarios run the same course:
 * a reference is built, -refedit takes its objects into the current space, commands change them,
 * and refclose saves or discards. Results are read as strings of circle centers, from the open
 * database or from a fresh one that reads the file, and as messages in the output. A point moves
 * through the reference's transformation on its way out and through the inverse on its way back,
 * so the expected numbers differ between space and block.
 */
#include "host/kxcore/document_context.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/file/drawing_file.h"
#include "host/kxdb/named_objects.h"
#include "host/kxdb/references/reference_edit.h"
#include "host/kxdb/references/shown_drawings.h"
#include "host/kxgi/replay.h"
#include "host/links/link_updates.h"
#include "kxdb/block_reference.h"
#include "kxdb/curves.h"
#include "kxdb/data_link.h"
#include "kxdb/dictionary.h"
#include "kxdb/group.h"
#include "kxdb/layer.h"
#include "kxdb/linetype.h"
#include "kxdb/mtext.h"
#include "platform/machine/clock.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/support/command_test.h"
#include "tests/support/contents.h"

namespace {

// Objects are picked by a point on their outline, not by their center: a circle of radius 1 at
// 10,0 is picked at 11,0. A point in a later command therefore has to follow each move and scaling
// that was typed before it.
class ReferenceEditing : public CommandTest {
 protected:
  // Of all circles that a space or a block holds itself.
  static std::wstring circlesIn(KxDbObjectId blockId) {
    // The text has the order of the block's entries, with a blank behind each pair, so a
    // comparison checks drawing order and duplicates too. Rounding hides the small errors that
    // turning and scaling leave, and as lround gives an integer, a center of -0.0 reads as 0. What
    // isn't a circle is skipped, so an empty string can still mean a space with references in it.
    std::wstring found;
    const KxDbObjectPointer<KxDbBlockTableRecord> block(blockId);
    for (const KxDbObjectId& id : block->entityIds())
      if (const auto* circle = liveObject<KxDbCircle>(id))
        found += text::format(L"%ld,%ld ", std::lround(circle->center().x), std::lround(circle->center().y));
    return found;
  }
  KxDbDatabase& open() { return *host.documents.current()->database; }
  std::wstring drawn() { return circlesIn(open().currentSpaceId()); }
  // Takes the database as an argument, so that the block of the open drawing and the one in a file
  // just read can be compared during the same edit.
  static std::wstring inBlock(const KxDbDatabase& drawing, const wchar_t* name) {
    const KxDbObjectPointer<KxDbBlockTable> blocks(drawing.symbolTableId(KxDbBlockTable::desc()));
    KxDbObjectId id;
    blocks->getIdAt(name, id);
    return circlesIn(id);
  }
  // Looks through the output of the whole test so far. Expecting that a message is absent thus
  // only makes sense before the step that brings it, and one that may come repeatedly has to be
  // counted or searched for behind a remembered length.
  bool wasShown(const wchar_t* text) const { return shown().find(text) != std::wstring::npos; }
  int timesShown(std::wstring_view text) const {
    int times = 0;
    const std::wstring all = shown();
    // Goes on one character behind each hit, so overlapping hits count as well: "aa" is found
    // twice in "aaa".
    for (std::size_t at = 0; (at = all.find(text, at)) != all.npos; ++at) ++times;
    return times;
  }

  // Two references of "eye": the first turned and larger, the second mirrored.
  void drawEyes() {
    // The first reference is turned by 90 degrees and doubled about 0,0, which takes the block's
    // 5,0 to 0,5 and then to 0,10. Its circles have radius 2 from then on, hence the picks at 2,0
    // and 0,12. The second one ends at 100,0 with its other circle at 95,0.
    type({L"circle 0,0 1", L"circle 5,0 1", L"block", L"eye", L"0,0", L"all", L"", L"copy last", L"",
          L"0,0 100,0", L"rotate 0,1", L"", L"0,0 90", L"scale 1,0", L"", L"0,0 2", L"mirror 99,0", L"",
          L"100,0 100,50 yes"});
  }
  // Changes the file through a database of its own, past the documents of the session, which have
  // to find out by themselves. The new circle comes behind those that the file has. A failing
  // ASSERT leaves only this helper, and the test goes on.
  static void colleagueDraws(double x) {
    KxDbDatabase other(false);
    ASSERT_EQ(other.readDwgFile(L"eye.dwg"), Kstx::eOk);
    const KxDbObjectPointer<KxDbBlockTableRecord> space(other.modelSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbCircle> circle(new KxDbCircle);
    space->appendKxDbEntity(circle.get());
    circle->setCenter({x, 0, 0});
    circle->setRadius(1);
    ASSERT_EQ(other.saveAs(L"eye.dwg"), Kstx::eOk);
  }
};

TEST_F(ReferenceEditing, LeavesAttributeDefinitionsOutUnlessTheyAreWanted) {
  type({L"circle 0,0 1", L"attdef", L"name", L"Whose?", L"me", L"", L"3,0", L"1", L"block", L"part", L"0,0",
        L"all", L"", L"insert", L"part", L"10,0", L""});
  // Beside the two references the edit brings the circle, which makes three, and on request the
  // attribute definition, which makes four. Saving takes them back, so two are left after either
  // round and the next one starts from the same state.
  for (const bool isWanted : {false, true}) {
    type({L"-refedit 11,0", L"ok", L"", isWanted ? L"yes" : L"no"});
    EXPECT_EQ(entityCount(), isWanted ? 4 : 3);  // with both references
    type({L"refclose", L"save", L"!click ok"});
    EXPECT_EQ(entityCount(), 2) << shown();
  }
  // The rounds above have saved the definition unchanged, which must not bring this message.
  constexpr const wchar_t* kTold = L"The changed attributes are for new references of part.";
  EXPECT_FALSE(wasShown(kTold)) << shown();
  // The definition lies at 3,0 in the block and the reference at 10,0, so it is picked at 13,0.
  // Once it has been moved, the message is due, and a reference inserted afterwards gets its
  // attribute.
  type({L"-refedit 11,0", L"ok", L"", L"yes", L"move 13,0", L"", L"0,0 0,5", L"refclose", L"save",
        L"!click ok"});
  EXPECT_TRUE(wasShown(kTold)) << shown();
  type({L"insert", L"part", L"30,0", L"you"});
  EXPECT_EQ(newest<KxDbBlockReference>()->attributeIds().length(), 1) << shown();
}

TEST_F(ReferenceEditing, SaysThatThereIsNoReferenceAndFindsItBelowOthers) {
  drawEyes();
  // Only the line passes through 15,30, so the pick finds an object, but no reference.
  type({L"line 0,30 30,30", L"", L"-refedit 15,30", L"!esc"});
  EXPECT_TRUE(wasShown(L"未找到参照。")) << shown();
  // This line is newer than the reference and crosses its circle at 2,0. The pick has to look past
  // the line to what lies below it.
  type({L"line 2,-5 2,5", L"", L"-refedit 2,0", L"ok", L"", L""});
  EXPECT_EQ(drawn(), L"0,0 0,10 ") << shown();
}

TEST_F(ReferenceEditing, ChangesTheBlockForAllItsReferences) {
  drawEyes();
  const std::string before = contentsOf(open());
  type({L"-refedit 2,0", L"ok", L"", L""});
  EXPECT_EQ(drawn(), L"0,0 0,10 ");
  // The block keeps its contents while the edit is open. Only refclose writes to it.
  EXPECT_EQ(inBlock(open(), L"eye"), L"0,0 5,0 ");
  // The way back halves and turns by -90 degrees, which makes y,-x of x,y. The moved circle at
  // 0,14 becomes 0,7 and then 7,0, and the new one at 20,0 becomes 10,0 and then 0,-10.
  type({L"move 0,12", L"", L"0,0 0,4", L"circle 20,0 2", L"refclose", L"save", L"!click ok"});
  EXPECT_EQ(drawn(), L"");
  EXPECT_EQ(inBlock(open(), L"eye"), L"0,0 7,0 0,-10 ") << shown();
  const std::string after = contentsOf(open());

  // Closing is a step of its own: one undo opens the edit again, with the objects as they were
  // just before refclose.
  type({L"u"});
  EXPECT_EQ(drawn(), L"0,0 0,14 20,0 ");
  type({L"redo"});
  EXPECT_EQ(contentsOf(open()), after);
  // The four steps are refclose, the circle, the move and -refedit itself. With the last one gone,
  // nothing of the edit may be left in the database.
  type({L"u", L"u", L"u", L"u"});
  EXPECT_EQ(contentsOf(open()), before);
}

TEST_F(ReferenceEditing, LeavesTheBlockWhenChangesAreDiscarded) {
  drawEyes();
  type({L"circle 50,50 1"});
  const std::string before = contentsOf(open());
  // Changes the edit in four ways: an object of the block is erased, one is drawn, one is put out
  // of the edit and one from outside is taken in. Discarding has to reverse each of them, and also
  // has to leave the circle at 50,50 in the drawing.
  type({L"-refedit 2,0", L"ok", L"", L"", L"erase 0,12", L"", L"circle 20,0 2", L"refset", L"remove", L"2,0",
        L"", L"refset", L"add", L"51,50", L"", L"refclose", L"discard", L"!click ok"});
  EXPECT_EQ(contentsOf(open()), before) << shown();
}

TEST_F(ReferenceEditing, KeepsWhatOopsBringsBackWhenChangesAreDiscarded) {
  drawEyes();
  // The circle was erased before the edit began, so oops returns an object of the drawing, not of
  // the edit. It takes its old place ahead of the edited circles, and discarding mustn't remove it
  // along with them.
  type({L"circle 50,50 1", L"erase last", L"", L"-refedit 2,0", L"ok", L"", L"", L"oops"});
  EXPECT_EQ(drawn(), L"50,50 0,0 0,10 ") << shown();
  type({L"refclose", L"discard", L"!click ok"});
  EXPECT_EQ(drawn(), L"50,50 ") << shown();
}

TEST_F(ReferenceEditing, LocksWhatIsOutsideAndPassesObjectsInAndOut) {
  drawEyes();
  // The circle at 50,50 isn't part of the edit and so is locked: erase leaves it where it is.
  type({L"circle 50,50 1", L"-refedit 2,0", L"ok", L"", L"", L"erase 51,50", L""});
  EXPECT_EQ(drawn(), L"50,50 0,0 0,10 ");
  // What is added goes to the block and leaves the space: 50,50 is halved to 25,25 and turned to
  // 25,-25. What is removed from the edit stays in the drawing at 0,10 and is missing from the
  // block.
  type({L"refset", L"", L"51,50", L"", L"refset", L"remove", L"0,12", L"", L"refclose", L"", L"!click ok"});
  EXPECT_EQ(drawn(), L"0,10 ");
  EXPECT_EQ(inBlock(open(), L"eye"), L"0,0 25,-25 ") << shown();
}

TEST_F(ReferenceEditing, WritesTheDrawingWithoutTheOpenEdit) {
  drawEyes();
  type({L"-refedit 2,0", L"ok", L"", L"", L"move 0,12", L"", L"0,0 0,4", L"saveas", L"eyes", L""});
  EXPECT_EQ(drawn(), L"0,0 0,14 ");
  KxDbDatabase file(false);
  ASSERT_EQ(file.readDwgFile(L"eyes.dwg"), Kstx::eOk);
  // The file gets what it would hold if the edit had been saved: no loose circles, and the moved
  // one in the block, where 0,14 becomes 7,0. The open drawing is unaffected, so its block still
  // has 5,0 and the edit can go on.
  EXPECT_EQ(circlesIn(file.modelSpaceId()), L"");
  EXPECT_EQ(inBlock(file, L"eye"), L"0,0 7,0 ");
  EXPECT_EQ(inBlock(open(), L"eye"), L"0,0 5,0 ");
  EXPECT_FALSE(drawing.isModified());
}

TEST_F(ReferenceEditing, LeavesDimensionsWithWhatTheyMeasure) {
  type({L"line 0,0 40,0", L"", L"dimlinear 0,0 40,0 20,9", L"block", L"part", L"0,0", L"all", L""});
  // Saving the drawing in the middle of the edit and closing the edit both hand the line and its
  // dimension back to the block. Neither may cut the tie between them, which the listing in the
  // next edit shows.
  type({L"-refedit 20,0", L"ok", L"", L"", L"saveas", L"part", L"", L"refclose", L"", L"!click ok"});
  EXPECT_FALSE(wasShown(L"标注已解除关联")) << shown();
  type({L"-refedit 20,0", L"ok", L"", L"", L"list", L"all", L""});
  EXPECT_TRUE(wasShown(L"follows other objects with points 1 2"));
}

// One that is edited alone follows again, and only a changed one doesn't.
TEST_F(ReferenceEditing, TellsOnlyOfDimensionsThatFollowNothingAnyMore) {
  // The first text belongs to a block of the drawing itself, the second to an attached drawing.
  // The beginning of the text decides which of the two is set up.
  for (const wchar_t* told : {L"标注已解除关联", L"no longer follow what they measured in part: 1"}) {
    type({L"new", L"line 0,0 40,0", L"", L"dimlinear 0,0 40,0 20,9"});
    if (std::wstring_view(told).starts_with(L"no"))
      type({L"saveas", L"part", L"", L"new", L"xattach", L"part", L"", L"0,0"});
    else
      type({L"block", L"part", L"0,0", L"all", L""});
    // Only the dimension is taken out, without the line that it measures. Moved by 0,0 it still
    // fits the line and follows it again, but moved by 0,7 it doesn't, and this has to be told.
    for (const wchar_t* way : {L"0,0 0,0", L"0,0 0,7"}) {
      const int before = timesShown(told);
      type({L"-refedit 30,0", L"ok", L"nested", L"20,9", L"", L"", L"move all", L"", way, L"refclose", L"",
            L"!click ok"});
      // The message may be there from earlier rounds, so only the new ones count. The comparison
      // yields 0 or 1, so it has to appear exactly once after the move by 7.
      EXPECT_EQ(timesShown(told) - before, std::wstring_view(way).ends_with(L"7")) << shown();
    }
  }
}

TEST_F(ReferenceEditing, LeavesDimensionsWithTheChangedBlockThatTheyMeasure) {
  // The dimension is drawn after the block was made, so it lies outside and measures a line within
  // the reference.
  type({L"line 0,5 10,5", L"", L"circle 0,0 1", L"block", L"eye", L"0,0", L"all", L"",
        L"dimlinear 0,5 10,5 5,9"});
  type({L"-refedit 1,0", L"ok", L"", L"", L"move 5,5", L"", L"0,0 0,2", L"refclose", L"", L"!click ok"});
  // The edit has raised the line from 5 to 7, and moving the whole reference by -20 brings it to
  // -13. The dimension shows this number only if it follows both the object in the block and the
  // reference around it.
  type({L"move 1,0", L"", L"0,0 0,-20", L"list all", L""});
  EXPECT_TRUE(wasShown(L"first point X=0.0000 Y=-13.0000")) << shown();
  EXPECT_FALSE(wasShown(L"标注已解除关联"));
  // With the line gone from the block, the dimension has nothing left to measure, and now the
  // message is right.
  type({L"-refedit 1,-20", L"ok", L"", L"", L"erase 5,-13", L"", L"refclose", L"", L"!click ok"});
  EXPECT_TRUE(wasShown(L"标注已解除关联")) << shown();
}

// The file has the block already, and keeps its own.
TEST_F(ReferenceEditing, LeavesDimensionsOfAnAttachedDrawingWithTheBlocksThatTheyMeasure) {
  type({L"line 0,5 10,5", L"", L"circle 0,0 1", L"block", L"eye", L"0,0", L"all", L"",
        L"dimlinear 0,5 10,5 5,9", L"saveas", L"face", L"", L"new", L"xattach", L"face", L"", L"0,0"});
  // The second time the drawing at hand has the block, too.
  for (const wchar_t* circle : {L"circle 50,50 1", L"circle 60,60 1"})
    type({L"-refedit 5,9", L"ok", L"", L"", circle, L"refclose", L"", L"!click ok"});
  // This changes the block itself.
  type({L"-refedit 1,0", L"ok", L"", L"", L"move 5,5", L"", L"0,0 0,2", L"refclose", L"", L"!click ok"});
  // Both drawings are closed without saving, so that the listing shows what the edits have written
  // to the file and nothing that was still in memory.
  type({L"close", L"no", L"close", L"no", L"open", L"face", L"", L"list all", L""});
  EXPECT_TRUE(wasShown(L"first point X=0.0000 Y=7.0000")) << shown();
  // The line was raised from 5 to 7, and now goes down by 20 to -13. A dimension that had only
  // kept the right number, but lost its line, would stay at 7.
  type({L"move 1,0", L"", L"0,0 0,-20", L"list all", L""});
  EXPECT_TRUE(wasShown(L"first point X=0.0000 Y=-13.0000")) << shown();
  type({L"-refedit 1,-20", L"ok", L"", L"", L"erase 5,-13", L"", L"refclose", L"", L"!click ok"});
  EXPECT_TRUE(wasShown(L"标注已解除关联")) << "it hears of the line itself: " << shown();
}

TEST_F(ReferenceEditing, LeavesCopiedDimensionsWithTheCopiedBlocksThatTheyMeasure) {
  // Copying makes two dimensions of one, mirroring without erasing makes four, and pasting makes
  // eight. Each copy has to measure the reference that was copied with it.
  type({L"circle 0,0 4", L"block", L"hole", L"0,0", L"all", L"", L"dimradius 4,0 9,9", L"copy all", L"",
        L"0,0 50,0", L"mirror all", L"", L"0,-50 10,-50", L"no", L"copyclip all", L"", L"pasteclip 200,200"});
  type({L"-refedit 4,0", L"ok", L"", L"", L"scale 4,0", L"", L"0,0 2", L"refclose", L"", L"!click ok",
        L"list all", L""});
  // Doubling the circle in the block from 4 to 8 reaches the eight references at once, and each
  // dimension has to follow its own.
  EXPECT_EQ(timesShown(L"measured value R8.00"), 8) << shown();
  EXPECT_FALSE(wasShown(L"measured value R4.00"));
}

// Also where only some of them are edited, and the others know them.
TEST_F(ReferenceEditing, LeavesTheObjectsOfABlockWhatTheyAre) {
  for (const bool isAttached : {false, true}) {
    // Hatch and dimension both depend on the circle. The hatch is sent behind it, so that the
    // order in the block differs from the order of drawing and a change of it would be noticed.
    type({L"new", L"circle 0,0 10", L"-hatch select last", L"", L"dimradius 10,0 30,30", L"draworder -5,2",
          L"", L"back"});
    if (isAttached)
      type({L"saveas", L"plate", L"", L"new", L"xattach", L"plate", L"", L"0,0"});
    else
      type({L"block", L"plate", L"0,0", L"all", L""});
    // Reads the block afresh at each call. Comparing ids and not contents shows that the objects
    // are the same ones, in the same order, and not copies put in their place.
    const auto objects = [this] {
      const KxDbObjectPointer<KxDbBlockTableRecord> block(blockShownBy(newest()));
      const KxArray<KxDbObjectId> ids = block->entityIds();
      return std::vector<KxDbObjectId>(ids.begin(), ids.end());
    };
    const std::vector<KxDbObjectId> before = objects();
    ASSERT_EQ(before.size(), 3U);
    // Takes a single object out of the block. Without a factor the edit is closed as it was
    // opened, which mustn't loosen the ties to those that stayed behind.
    const auto edit = [this](const wchar_t* part, const wchar_t* factor) {
      type({L"-refedit 10,0", L"ok", L"nested", part, L"", L""});
      if (*factor) type({L"scale all", L"", L"0,0", factor});
      type({L"refclose", L"", L"!click ok"});
    };
    edit(L"-5,2", L"");   // the hatch
    edit(L"30,30", L"");  // the dimension
    edit(L"10,0", L"2");  // the circle, which both follow
    EXPECT_EQ(objects(), before);
    // Only what is listed from here on counts, as the same words may stand in the earlier output.
    // Doubling the radius of 10 gives 20 for the circle, for the corner of the hatch and for the
    // dimension.
    const std::size_t seen = shown().size();
    type({L"-refedit 20,0", L"ok", L"", L"", L"list all", L"", L"refclose discard", L"!click ok"});
    const std::wstring listed = shown().substr(seen);
    for (const wchar_t* line :
         {L"radius 20.0000", L"upper corner X=20.00", L"follows its outline", L"measured value R20.00"})
      EXPECT_NE(listed.find(line), listed.npos) << line << listed;
  }
}

TEST_F(ReferenceEditing, LeavesGroupsAndAreaFieldsWhatTheyAreAbout) {
  for (const bool isAttached : {false, true}) {
    type({L"new", L"circle 0,0 10", L"field", L"!set 40071 对象", L"!set 40072 对象", L"!click 40082",
          L"10,0", L"!set 40085 Area", L"!click 40075", L"30,0", L"named", L"group", L"pair", L"all", L""});
    if (isAttached)
      type({L"saveas", L"pair", L"", L"new", L"xattach", L"pair", L"", L"0,0"});
    else
      type({L"block", L"pair", L"0,0", L"all", L""});
    const KxDbObjectId block = blockShownBy(newest());
    const auto objects = [&] { return KxDbObjectPointer<KxDbBlockTableRecord>(block)->entityIds(); };
    const auto expectArea = [&](const wchar_t* area) {
      // The text with the field is the second object of the block, behind the circle.
      EXPECT_EQ(KxDbObjectPointer<KxDbMText>(objects()[1])->contents(), area) << isAttached;
    };
    const auto edit = [&](const wchar_t* part, const wchar_t* factor) {
      type({L"-refedit 0,10", L"ok", L"nested", part, L"", L"", L"scale all", L"", L"0,0", factor,
            L"refclose", L"", L"!click ok"});
    };
    // The text goes out and back alone and unchanged, and has to find the circle again: pi times
    // 10 squared is 314.1593. Then the circle alone is doubled, and the field follows with pi
    // times 20 squared, 1256.6371.
    edit(L"30,0", L"1");
    expectArea(L"314.1593");
    edit(L"10,0", L"2");
    expectArea(L"1256.6371");
    // Goes back over refclose, scale and -refedit and forward again, so the ties have to survive
    // this as well.
    type({L"u", L"u", L"u", L"redo", L"redo", L"redo"});
    expectArea(L"1256.6371");
    if (!isAttached) continue;
    // The group is looked up in the database that the block belongs to, and has to name the very
    // objects of the block, in their order.
    KxDbObjectId group;
    KxDbObjectPointer<KxDbDictionary>(namedDictionary(*block.database(), kGroups))->getAt(L"pair", group);
    EXPECT_EQ(KxDbObjectPointer<KxDbGroup>(group)->allEntityIds(), objects());
  }
}

TEST_F(ReferenceEditing, LeavesWhatIsNewWhereItLies) {
  type({L"circle 0,0 1", L"circle 10,0 1", L"block", L"eye", L"0,0", L"all", L""});
  // Starting from 0,0 10,0, the new circle goes to the back: 20,0 0,0 10,0. Then 30,0 is added at
  // the end and 10,0 is brought to the front, which gives 20,0 0,0 30,0 10,0. The block has to
  // take over this order, not append what is new.
  type({L"-refedit 1,0", L"ok", L"", L"", L"circle 20,0 1", L"draworder last", L"", L"back"});
  type({L"circle 30,0 1", L"draworder 11,0", L"", L"front", L"refclose", L"", L"!click ok"});
  EXPECT_EQ(inBlock(open(), L"eye"), L"20,0 0,0 30,0 10,0 ") << shown();
}

TEST_F(ReferenceEditing, TellsWhatAFileKeepsAndWhoHasItOpen) {
  type({L"circle 0,0 1", L"saveas", L"eye", L""});
  KxApDocument* const eye = host.documents.current();
  type({L"new", L"xattach", L"eye", L"", L"10,0", L"-refedit 11,0", L"", L"ok", L"", L""});
  EXPECT_TRUE(wasShown(L"C:\\eye.dwg is open in a window of its own")) << shown();
  // The first undo takes back refclose and the second the move, so the edit is open and may still
  // be saved again. Only the third takes back -refedit itself. After that no edit is left to
  // correct the file, which is when the user has to be told.
  type({L"move 11,0", L"", L"0,0 3,0", L"refclose", L"", L"!click ok", L"u", L"u"});
  EXPECT_FALSE(wasShown(L"keeps what was saved into it"));
  type({L"u"});
  EXPECT_TRUE(wasShown(L"C:\\eye.dwg keeps what was saved into it")) << shown();
  // The window of eye still holds the drawing as it was before the edit. Saving it would overwrite
  // what the edit has written, so it has to ask first.
  host.documents.activate(host.documents.find(eye));
  type({L"circle 50,0 1", L"qsave", L"!click no"});
  EXPECT_TRUE(wasShown(L"was changed by an edit of its reference")) << shown();
}

TEST_F(ReferenceEditing, KeepsEachObjectOnceWhileACommandIsAtWork) {
  drawEyes();
  type({L"-refedit 2,0", L"ok", L"", L""});
  Journal& journal = open().state().journal;
  // The step is opened by hand, so that the drawing is written while a command is halfway through
  // and its changes aren't complete yet.
  journal.beginStep(L"MOVE");
  // The last entry of the space is the edited circle at 0,10, as the edit puts its objects behind
  // the others.
  const KxDbObjectId edited = liveObject<KxDbBlockTableRecord>(open().modelSpaceId())->entityIds().last();
  KxDbObjectPointer<KxDbEntity>(edited, KxDb::kForWrite)->transformBy(KxGeMatrix3d::translation({0, 4, 0}));
  ASSERT_EQ(writeDrawing(open(), L"kept.dwg", true), Kstx::eOk);
  journal.endStep();
  EXPECT_EQ(drawn(), L"0,0 0,14 ");
  KxDbDatabase file(false);
  ASSERT_EQ(file.readDwgFile(L"kept.dwg"), Kstx::eOk);
  // The circles are in the file once, in the block, and without the unfinished move: 5,0 and not
  // the 7,0 that saving between two commands gives. Writing also mustn't disturb the step at work,
  // whose single undo brings back 0,10.
  EXPECT_EQ(circlesIn(file.modelSpaceId()), L"");
  EXPECT_EQ(inBlock(file, L"eye"), L"0,0 5,0 ");
  type({L"u"});
  EXPECT_EQ(drawn(), L"0,0 0,10 ");
}

TEST_F(ReferenceEditing, BringsObjectsBackToTheirPlaceWhenTheReferenceIsGone) {
  type({L"circle 0,0 1", L"block", L"eye", L"0,0", L"all", L"", L"move last", L"", L"0,0 10,0", L"copy last",
        L"", L"0,0 50,0", L"refedit 11,0", L"!set 42853 设置", L"!click 42861", L"!click ok"});
  // The edited reference is the older of the two, so it comes first in the space. It is put into
  // the choice directly, and erase takes it from there.
  const auto* space = liveObject<KxDbBlockTableRecord>(open().modelSpaceId());
  host.documents.current()->context.choice.set({space->entityIds()[0]});
  // The circle at 10,3 still has to become 0,3 in the block, so the edit needs the position of the
  // reference even after that was erased. In the space only the copy at 60,0 is left.
  type({L"erase", L"move 11,0", L"", L"0,0 0,3", L"refclose", L"", L"!click ok"});
  EXPECT_EQ(space->entityIds().length(), 1) << shown();
  EXPECT_EQ(inBlock(open(), L"eye"), L"0,3 ") << shown();
}

TEST_F(ReferenceEditing, ShowsAgainWhatWasHiddenMeanwhile) {
  type({L"circle 0,0 1",
        L"circle 5,0 1",
        L"block",
        L"eye",
        L"0,0",
        L"all",
        L"",
        L"setvar",
        L"OBJECTISOLATIONMODE",
        L"1",
        L"-refedit 1,0",
        L"ok",
        L"",
        L"",
        L"hideobjects 1,0",
        L"",
        L"refclose",
        L"",
        L"!click ok",
        L"-refedit 1,0",
        L"ok",
        L"",
        L""});
  // The circle was hidden while it was being edited. Were it still hidden in the block, the second
  // edit would leave it there and bring only the other one.
  EXPECT_EQ(drawn(), L"0,0 5,0 ") << shown();
}

TEST_F(ReferenceEditing, LeavesWhatIsHiddenInAnAttachedDrawingToThoseWhoHaveHiddenIt) {
  type({L"setvar", L"OBJECTISOLATIONMODE", L"1", L"circle 0,0 1", L"circle 5,0 1", L"hideobjects 6,0", L""});
  type({L"saveas", L"eye", L"", L"new", L"xattach", L"eye", L"", L"10,0"});
  type({L"-refedit 11,0", L"", L"ok", L"", L""});
  // The circle at 5,0 is hidden in the file, so it stays there and only its neighbor is taken out.
  EXPECT_EQ(drawn(), L"10,0 ") << shown();
  type({L"move 11,0", L"", L"0,0 3,0", L"refclose", L"", L"!click ok"});
  // Opened by itself, the drawing has to show one circle, moved to 3,0, and still keep the other
  // one hidden until unisolateobjects brings it back in its old place.
  type({L"close", L"no", L"close", L"no", L"open", L"eye", L""});
  EXPECT_EQ(shownEntities(open()).size(), 1U) << shown();
  type({L"unisolateobjects"});
  EXPECT_EQ(drawn(), L"3,0 5,0 ") << shown();
  type({L"erase all", L""});
  EXPECT_EQ(drawn(), L"") << "all could be chosen: " << shown();
}

TEST_F(ReferenceEditing, WritesTheFileOfAnAttachedDrawing) {
  type({L"circle 0,0 1", L"saveas",        L"eye", L"",         L"new", L"xattach", L"eye",       L"",
        L"10,0",         L"-refedit 11,0", L"",    L"ok",       L"",    L"",        L"move 11,0", L"",
        L"0,0 3,0",      L"refclose",      L"",    L"!click ok"});
  KxDbDatabase file(false);
  ASSERT_EQ(file.readDwgFile(L"eye.dwg"), Kstx::eOk);
  // The edited circle ends at 13,0 and the reference lies at 10,0, which leaves 3,0 for the file.
  EXPECT_EQ(circlesIn(file.modelSpaceId()), L"3,0 ") << shown();
  EXPECT_EQ(drawn(), L"");
  // Undo opens the edit again, and leaves the file. What is saved then takes the place of what was.
  type({L"u", L"move 14,0", L"", L"0,0 1,0", L"refclose", L"", L"!click ok"});
  ASSERT_EQ(file.readDwgFile(L"eye.dwg"), Kstx::eOk);
  EXPECT_EQ(circlesIn(file.modelSpaceId()), L"4,0 ") << shown();
}

TEST_F(ReferenceEditing, GivesAnAttachedDrawingBackWhenChangesAreDiscardedAfterUndo) {
  const auto inFile = [] {
    KxDbDatabase file(false);
    // A file that can't be read gives a text of its own, so it isn't mistaken for a drawing
    // without circles.
    return file.readDwgFile(L"eye.dwg") == Kstx::eOk ? circlesIn(file.modelSpaceId()) : L"no file";
  };
  const auto end = [&](const wchar_t* how) { type({L"refclose", how, L"!click ok"}); };
  type({L"circle 0,0 1",
        L"circle 5,0 1",
        L"circle 9,0 1",
        L"saveas",
        L"eye",
        L"",
        L"new",
        L"xattach",
        L"eye",
        L"",
        L"10,0",
        L"-refedit 11,0",
        L"",
        L"ok",
        L"",
        L"",
        L"erase 11,0",
        L"",
        L"move 16,0",
        L"",
        L"0,0 1,0"});
  // The circle at 0,0 is erased and 15,0 has become 16,0, so 6,0 and 9,0 remain. The next save
  // adds 10,7 as 0,7.
  end(L"save");
  EXPECT_EQ(inFile(), L"6,0 9,0 ");
  type({L"u", L"circle 10,7 1"});
  end(L"save");
  EXPECT_EQ(inFile(), L"6,0 9,0 0,7 ");
  // The file was written twice by this edit. Discarding has to go back behind both saves, to the
  // three circles from before the edit, not just to the result of the first one.
  type({L"u"});
  end(L"discard");
  EXPECT_EQ(inFile(), L"0,0 5,0 9,0 ") << shown();
  EXPECT_EQ(drawn(), L"");

  type({L"u"});  // the edit goes on, and can be saved as before
  end(L"save");
  EXPECT_EQ(inFile(), L"6,0 9,0 0,7 ") << shown();
  type({L"u"});
  // Somebody else now saves the same circles at a later time. The contents don't differ, yet the
  // file is no longer the one that the edit has written, so discarding leaves it alone and says
  // so.
  KxDbDatabase colleague(false);
  ASSERT_EQ(colleague.readDwgFile(L"eye.dwg"), Kstx::eOk);
  host.machine.clock.advance(60'000);
  ASSERT_EQ(colleague.saveAs(L"eye.dwg"), Kstx::eOk);
  EXPECT_FALSE(wasShown(L"The file of eye keeps what was saved before."));
  end(L"discard");
  EXPECT_EQ(inFile(), L"6,0 9,0 0,7 ");
  EXPECT_TRUE(wasShown(L"The file of eye keeps what was saved before.")) << shown();
}

TEST_F(ReferenceEditing, LeavesAFileAloneWhenNothingWasEdited) {
  // Turning by 30 degrees and back isn't exact in floating-point numbers. Objects that went out
  // and returned untouched mustn't count as changed for that, and table, dimension and attribute
  // definition are there because they have more to compare than a circle.
  type({L"circle 0,0 1", L"attdef", L"name", L"Whose?", L"me", L"", L"3,0", L"1", L"table 0,40 2 2",
        L"dimlinear -1,0 1,0 0,5", L"saveas eye", L"", L"new", L"xattach eye", L"", L"10,0", L"rotate last",
        L"", L"10,0 30"});
  const auto sum = [&] { return host.machine.files.sum(L"eye.dwg"); };
  // Runs one edit with the given steps and answers whether the file differs from before. It ends
  // with the space free of circles, so the next call starts from a closed edit.
  const auto edit = [&](std::initializer_list<const wchar_t*> steps) {
    const auto before = sum();
    host.machine.clock.advance(60'000);
    type({L"-refedit 11,0", L"", L"ok", L"", L"yes"});
    type(steps);
    type({L"refclose", L"save", L"!click ok"});
    EXPECT_EQ(drawn(), L"") << shown();
    return sum() != before;
  };
  EXPECT_FALSE(edit({})) << shown();
  // What was drawn and undone again leaves nothing to write, and neither does a line that is put
  // out of the edit before it ends.
  EXPECT_FALSE(edit({L"circle 20,0 1", L"u"}));
  EXPECT_FALSE(edit({L"line 0,30 9,30", L"", L"refset remove", L"last", L""})) << "it stays in the drawing";
  EXPECT_TRUE(edit({L"circle 20,0 1"}));
  EXPECT_TRUE(edit({L"erase 21,0", L""}));
  // The two undos take back refclose and erase, so the second save has to write the circle that
  // the first had dropped.
  type({L"u", L"u", L"refclose save", L"!click ok"});
  EXPECT_EQ(drawn(), L"") << shown();
  KxDbDatabase file(false);
  ASSERT_EQ(file.readDwgFile(L"eye.dwg"), Kstx::eOk);
  // The circle at 20,0 is 10 to the right of the reference. Turned back by 30 degrees it lies at
  // 8.66,-5, which reads as 9,-5. It follows "0,0 " with its four characters, so it is found at
  // position 4.
  EXPECT_EQ(circlesIn(file.modelSpaceId()).find(L"9,"), 4U) << "undo had brought the circle back";
}

TEST_F(ReferenceEditing, ReadsAnAttachedDrawingAgainAfterAnEditWasTakenBack) {
  type({L"circle 50,50 10",
        L"saveas eye",
        L"",
        L"close",
        L"new",
        L"xattach eye",
        L"",
        L"1000,0",
        L"-refedit 1060,50",
        L"",
        L"ok",
        L"",
        L"",
        L"circle 1090,90 4",
        L"refclose save",
        L"!click ok",
        L"u",
        L"refclose discard",
        L"!click ok",
        L"externalreferences *"});
  EXPECT_TRUE(wasShown(L"eye was reloaded.")) << shown();
  // Undo opens the edit again, past the reload, with the circle at 90,90 still in it. The file has
  // to end up with this one and the new one at 70,90.
  type({L"u", L"circle 1070,90 4", L"refclose save", L"!click ok", L"externalreferences *"});
  KxDbDatabase file(false);
  ASSERT_EQ(file.readDwgFile(L"eye.dwg"), Kstx::eOk);
  EXPECT_EQ(circlesIn(file.modelSpaceId()), L"50,50 90,90 70,90 ") << shown();
}

// It is in no file yet, and the drawing that shows it may have no changes of its own.
TEST_F(ReferenceEditing, KeepsWhatWasDoneToAnAttachedDrawingWhenTheSessionIsKilled) {
  type({L"circle 0,0 1", L"saveas", L"eye", L"", L"new", L"xattach", L"eye", L"", L"10,0"});
  type({L"-refedit 11,0", L"", L"ok", L"", L"", L"move 11,0", L"", L"0,0 3,0", L"saveas", L"face", L""});
  // Time has to pass and another command has to run before a copy is kept. The redraw changes
  // nothing itself.
  host.machine.clock.advance(11 * 60'000);
  type({L"redraw"});
  KxDbDatabase file(false);
  ASSERT_EQ(file.readDwgFile(L"C:\\Recovered\\eye.dwg"), Kstx::eOk) << shown();
  EXPECT_EQ(circlesIn(file.modelSpaceId()), L"3,0 ");
  // The copy has the move, but the file itself waits for refclose. When that has written it, the
  // copy is of no use any more and has to be gone.
  ASSERT_EQ(file.readDwgFile(L"eye.dwg"), Kstx::eOk);
  EXPECT_EQ(circlesIn(file.modelSpaceId()), L"0,0 ");
  EXPECT_EQ(drawn(), L"13,0 ") << "the edit goes on";
  type({L"refclose", L"", L"!click ok"});
  ASSERT_EQ(file.readDwgFile(L"eye.dwg"), Kstx::eOk);
  EXPECT_EQ(circlesIn(file.modelSpaceId()), L"3,0 ") << shown();
  EXPECT_FALSE(host.machine.files.exists(L"C:\\Recovered\\eye.dwg"));
}

TEST_F(ReferenceEditing, KeepsEachAttachedDrawingUnderItsOwnName) {
  type({L"circle 0,0 1", L"saveas", L"eye", L"", L"saveas", L"nose", L"", L"new", L"xattach", L"eye", L"",
        L"10,0", L"xattach", L"nose", L"", L"20,0"});
  const auto isKept = [&](const wchar_t* name) {
    return host.machine.files.exists(text::format(L"C:\\Recovered\\%s.dwg", name));
  };
  type({L"-refedit 11,0", L"", L"ok", L"", L""});
  host.machine.clock.advance(11 * 60'000);
  type({L"redraw"});
  EXPECT_TRUE(isKept(L"eye")) << shown();
  // Taking back the first edit and opening one of the other drawing changes whose copy is due:
  // nose gets one, and that of eye is removed.
  type({L"u", L"-refedit 21,0", L"", L"ok", L"", L""});
  EXPECT_EQ(drawn(), L"20,0 ") << shown();
  host.machine.clock.advance(11 * 60'000);
  type({L"redraw"});
  EXPECT_TRUE(isKept(L"nose")) << shown();
  EXPECT_FALSE(isKept(L"eye"));
}

TEST_F(ReferenceEditing, StaysOpenWhenAColleagueHasTakenTheBlockAway) {
  type({L"circle 0,0 1",  L"block", L"eye", L"0,0",     L"all",      L"",        L"saveas",
        L"face",          L"",      L"new", L"xattach", L"face",     L"",        L"10,0",
        L"-refedit 11,0", L"ok",    L"",    L"",        L"refclose", L"discard", L"!click ok"});
  // An empty drawing replaces the file, so the block that the edit came from no longer exists when
  // it is read again.
  ASSERT_EQ(KxDbDatabase().saveAs(L"face.dwg"), Kstx::eOk);
  // Undo reopens an edit whose block is gone. Its objects have to stay usable, and a new one can
  // still be drawn.
  type({L"externalreferences", L"*", L"u", L"circle 12,0 1"});
  EXPECT_EQ(drawn(), L"10,0 12,0 ") << shown();
  host.machine.clock.advance(11 * 60'000);
  // Neither the copy that is kept after a while nor refclose finds the block. Saving is refused,
  // and the edit stays open so that the work isn't lost.
  type({L"redraw", L"refclose", L"", L"!click ok"});
  EXPECT_EQ(drawn(), L"10,0 12,0 ") << shown();
  EXPECT_TRUE(wasShown(L"was changed by somebody else")) << shown();
}

TEST_F(ReferenceEditing, KeepsWhatColleaguesHaveChanged) {
  type({L"circle 0,0 1", L"saveas", L"eye", L"", L"new", L"xattach", L"eye", L"", L"10,0", L"zoom e"});
  colleagueDraws(20);
  // The first answer takes the reference, the second is to the question about the changed file.
  // Canceling there opens nothing, while accepting it brings the colleague's circle, too, at 20
  // plus 10.
  type({L"-refedit 11,0", L"ok", L"cancel"});
  EXPECT_EQ(drawn(), L"") << shown();
  type({L"-refedit 11,0", L"ok", L"ok", L"", L""});
  EXPECT_EQ(drawn(), L"10,0 30,0 ");
  // The file changes again, now behind an open edit. Reading it again mustn't hide from refclose
  // that the edit began with an older state.
  colleagueDraws(30);
  type({L"externalreferences", L"*", L"circle 40,0 1"});
  type({L"refclose", L"", L"!click ok"});
  EXPECT_EQ(drawn(), L"10,0 30,0 40,0 ") << "the edit stays open";
  type(
      {L"refclose discard", L"!click ok", L"externalreferences", L"*", L"u", L"refclose", L"", L"!click ok"});
  EXPECT_EQ(drawn(), L"10,0 30,0 40,0 ") << "undo has opened it again";
  KxDbDatabase file(false);
  ASSERT_EQ(file.readDwgFile(L"eye.dwg"), Kstx::eOk);
  EXPECT_EQ(circlesIn(file.modelSpaceId()), L"0,0 20,0 30,0 ");
}

// As the refusal says.
TEST_F(ReferenceEditing, TakesNewObjectsToWhatColleaguesHaveChanged) {
  type({L"circle 0,0 1", L"saveas", L"eye", L"", L"new", L"xattach", L"eye", L"", L"10,0", L"zoom e",
        L"-refedit 11,0", L"ok", L"", L"", L"circle 40,0 1"});
  colleagueDraws(20);
  type({L"refclose", L"", L"!click ok"});
  EXPECT_TRUE(wasShown(L"COPYBASE and PASTECLIP")) << shown();
  // The circle is carried over by the clipboard: the old edit is discarded, a new one starts from
  // the file as it is now, and pasting at the same base point puts the circle back at 40,0, which
  // is 30,0 in the file.
  type({L"copybase 0,0", L"last", L"", L"refclose discard", L"!click ok", L"-refedit 11,0", L"ok", L"ok", L"",
        L"", L"pasteclip 0,0", L"refclose", L"", L"!click ok"});
  KxDbDatabase file(false);
  ASSERT_EQ(file.readDwgFile(L"eye.dwg"), Kstx::eOk);
  EXPECT_EQ(circlesIn(file.modelSpaceId()), L"0,0 20,0 30,0 ") << shown();
}

TEST_F(ReferenceEditing, FindsItsWayThroughNestedReferences) {
  type({L"circle 0,0 1", L"block",      L"inner", L"0,0",        L"all", L"", L"move all",  L"",
        L"0,0 5,0",      L"block",      L"outer", L"0,0",        L"all", L"", L"scale all", L"",
        L"0,0 2",        L"mirror all", L"",      L"0,0 0,5 yes"});
  // The circle of inner lies at 5,0 in outer, is doubled to 10,0 and mirrored to -10,0, with
  // radius 2. Moved to -14,0 it goes back through both levels: mirrored to 14,0, halved to 7,0,
  // and less the 5 of the inner reference 2,0.
  type({L"-refedit -8,0", L"ok", L"", L""});
  EXPECT_EQ(drawn(), L"-10,0 ");
  type({L"move -8,0", L"", L"0,0 -4,0", L"refclose", L"", L"!click ok"});
  EXPECT_EQ(inBlock(open(), L"inner"), L"2,0 ") << shown();
  // One level farther out the inner reference itself is edited, and can't be put into its own block.
  type({L"-refedit -12,0", L"next", L"next", L"next", L"ok", L"", L"", L"insert", L"outer", L"50,50",
        L"refclose", L"", L"!click ok"});
  EXPECT_TRUE(wasShown(L"would show itself")) << shown();
  // The reference that can't go into its own block stays in the drawing, beside the one that was
  // edited.
  EXPECT_EQ(entityCount(), 2);
}

TEST_F(ReferenceEditing, TakesAPickedAttributeForItsReference) {
  type({L"attdef", L"tag", L"", L"WWWW", L"", L"0,0", L"2", L"circle 3,-5 1", L"block", L"part", L"0,0",
        L"all", L"", L"erase all", L"", L"insert", L"part", L"10,10", L"WWWW"});
  // At 11,11 there is only the text of the attribute, as the circle lies at 13,5. The attribute
  // has to lead to the reference that it belongs to.
  type({L"-refedit 11,11", L"ok", L"", L""});
  EXPECT_EQ(drawn(), L"13,5 ") << shown();
}

TEST_F(ReferenceEditing, ChangesABlockInsideAnAttachedDrawing) {
  type({L"circle 0,0 1",  L"block", L"eye",      L"0,0",     L"all",       L"", L"saveas",
        L"face",          L"",      L"new",      L"xattach", L"face",      L"", L"10,0",
        L"-refedit 11,0", L"ok",    L"",         L"",        L"move 11,0", L"", L"0,0 3,0",
        L"refclose",      L"",      L"!click ok"});
  KxDbDatabase file(false);
  ASSERT_EQ(file.readDwgFile(L"face.dwg"), Kstx::eOk);
  EXPECT_EQ(inBlock(file, L"eye"), L"3,0 ") << shown();
  // Nothing of an edit like this is in the file of the drawing itself.
  type({L"-refedit 14,0", L"ok", L"", L"", L"saveas", L"room", L"", L"close", L"!click no", L"refclose",
        L"discard", L"!click ok"});
  EXPECT_EQ(host.documents.documentCount(), 2) << shown();
  EXPECT_EQ(drawn(), L"");
  // The file now forbids editing by reference. This only counts once it is read again, after which
  // the refusal has to come.
  file.setXrefEditEnabled(false);
  ASSERT_EQ(file.saveAs(L"face.dwg"), Kstx::eOk);
  type({L"-refedit 14,0", L"ok", L"ok", L"!esc", L"externalreferences", L"", L"-refedit 14,0", L"ok",
        L"!esc"});
  EXPECT_TRUE(wasShown(L"不可编辑:face")) << shown();
}

// Also where this one has another block of the name.
TEST_F(ReferenceEditing, ShowsTheBlocksOfAnAttachedDrawingAsTheyAreThere) {
  type({L"circle 5,0 1", L"block", L"lamp", L"0,0", L"all", L"", L"saveas", L"room", L"", L"close"});
  // This drawing gets a lamp of its own, with a circle at 9,0 in place of 5,0, and it is moved out
  // of the way of the pick at 6,0.
  type({L"new", L"circle 9,0 1", L"block", L"lamp", L"0,0", L"all", L"", L"move all", L"", L"0,0 0,50"});
  type({L"xattach", L"room", L"", L"0,0", L"-refedit 6,0", L"next", L"ok", L"", L""});
  EXPECT_EQ(circlesIn(blockShownBy(newest())), L"5,0 ") << shown();
  type({L"copy 6,0", L"", L"0,0 0,20", L"refclose", L"", L"!click ok"});
  const KxDbObjectPointer<KxDbBlockTable> blocks(open().symbolTableId(KxDbBlockTable::desc()));
  EXPECT_FALSE(blocks->has(L"lamp (2)"));
  EXPECT_EQ(inBlock(open(), L"lamp"), L"9,0 ");
  type({L"open", L"room", L""});
  const KxDbObjectPointer<KxDbBlockTableRecord> room(open().modelSpaceId());
  ASSERT_EQ(room->entityIds().length(), 2) << shown();
  for (const KxDbObjectId& id : room->entityIds()) EXPECT_EQ(circlesIn(blockShownBy(id)), L"5,0 ");
}

TEST_F(ReferenceEditing, LeavesWhatAnAttachedDrawingAttachesToThat) {
  type({L"circle 0,0 1", L"saveas", L"eye", L"", L"new", L"circle 9,0 1", L"xattach", L"eye", L"", L"20,0",
        L"saveas", L"face", L"", L"new", L"xattach", L"face", L"", L"0,0"});
  const auto attached = [&] { return externalBlocks(open()).size(); };
  for (const wchar_t* end : {L"discard", L"save"}) {
    // The edit takes out the reference of eye as well, so eye is attached here directly for as
    // long as the edit is open: two instead of one.
    type({L"-refedit 10,0", L"ok", L"", L"", L"move 10,0", L"", L"0,0 0,1"});
    EXPECT_EQ(attached(), 2U);
    type({L"refclose", end, L"!click ok"});
    EXPECT_EQ(attached(), 1U) << text::toUtf8(end);
    type({L"u"});
    EXPECT_EQ(attached(), 2U);
    // Closes the edit again, so that the next round finds none open.
    type({L"redo"});
  }
  KxDbDatabase file(false);
  ASSERT_EQ(file.readDwgFile(L"face.dwg"), Kstx::eOk);
  EXPECT_EQ(externalBlocks(file).size(), 1U);

  // The saved move has put the circle at 9,1, hence the pick at 10,1. The reference of eye is
  // erased in the edit, which is then discarded, but oops makes it an object of this drawing, so
  // its file has to remain attached.
  type({L"-refedit 10,1", L"ok", L"", L"", L"erase 21,0", L"", L"refclose", L"discard", L"!click ok",
        L"oops"});
  EXPECT_EQ(attached(), 2U) << "it is shown here now: " << shown();
}

TEST_F(ReferenceEditing, LeavesNothingBehindThatOnlyTheAttachedDrawingUses) {
  host.machine.files.replace(L"C:\\prices.csv", "7");
  type({L"-layer make Prices", L"", L"table 0,20 2 2", L"table link", L"last", L"A2:A2", L"Prices",
        L"C:\\prices.csv", L"circle 0,0 1", L"saveas", L"face", L"", L"new", L"xattach", L"face", L"",
        L"0,0"});
  const auto hasLayer = [&] {
    return KxDbObjectPointer<KxDbLayerTable>(open().symbolTableId(KxDbLayerTable::desc()))->has(L"Prices");
  };
  for (const wchar_t* end : {L"discard", L"save"}) {
    // The table brings its layer and its data link into this drawing. Both have to go when the
    // edit ends, come back with undo, and go again with redo.
    type({L"-refedit 1,0", L"ok", L"", L""});
    EXPECT_EQ(linksOf(open()).size(), 1U) << shown();
    EXPECT_TRUE(hasLayer());
    type({L"refclose", end, L"!click ok"});
    const KxDbObjectPointer<KxDbDictionary> named(open().namedObjectsDictionaryId());
    KxDbObjectId links;
    named->getAt(kKxDbDataLinks, links);
    EXPECT_EQ(KxDbObjectPointer<KxDbDictionary>(links)->numEntries(), 0) << text::toUtf8(end);
    EXPECT_FALSE(hasLayer());
    type({L"u"});
    EXPECT_EQ(linksOf(open()).size(), 1U);
    type({L"redo"});
  }
  KxDbDatabase file(false);
  ASSERT_EQ(file.readDwgFile(L"face.dwg"), Kstx::eOk);
  EXPECT_EQ(linksOf(file).size(), 1U);
}

TEST_F(ReferenceEditing, KeepsTheLayerForNewDimensions) {
  type({L"-layer new Plain", L"new Measures", L"color 1 Measures", L"", L"clayer Plain", L"circle 0,0 1",
        L"clayer Measures", L"circle 20,0 1", L"saveas", L"face", L"", L"new", L"xattach", L"face", L"",
        L"0,0"});
  // The edit brings both layers along. Measures is then named by a setting of this drawing and so
  // is in use here, while Plain serves nothing but the edited objects and goes with them.
  type({L"-refedit 1,0", L"ok", L"", L"", L"dimlayer Measures", L"refclose", L"save", L"!click ok"});
  const KxDbObjectPointer<KxDbLayerTable> layers(open().symbolTableId(KxDbLayerTable::desc()));
  EXPECT_TRUE(layers->has(L"Measures")) << shown();
  EXPECT_FALSE(layers->has(L"Plain"));
}

TEST_F(ReferenceEditing, SavesChangesOfLayersThatCameAlong) {
  const auto layerIn = [](const KxDbDatabase& in, const wchar_t* name) {
    const KxDbObjectPointer<KxDbLayerTable> layers(in.symbolTableId(KxDbLayerTable::desc()));
    KxDbObjectId id;
    layers->getIdAt(name, id);
    return KxDbObjectPointer<KxDbLayerTableRecord>(id);
  };
  const auto colorInFile = [&](const wchar_t* name) {
    KxDbDatabase file(false);
    EXPECT_EQ(file.readDwgFile(L"face.dwg"), Kstx::eOk);
    return layerIn(file, name)->color().colorIndex();
  };
  // Shared exists in both drawings and Green only in the attached one. An edit brings Green along,
  // but works with this drawing's own Shared, so changes of the one belong to the file and changes
  // of the other don't.
  type({L"-layer make Shared", L"", L"circle 0,0 1", L"-layer make Green", L"", L"circle 9,0 1", L"saveas",
        L"face", L"", L"close", L"new", L"-layer new Shared", L"", L"xattach", L"face", L"", L"0,0"});
  type({L"-refedit 1,0", L"ok", L"", L"", L"named ltype Dashed", L"-layer ltype Dashed", L"Green", L"",
        L"-layer color 3 Green", L"", L"-layer color 1 Shared", L"", L"refclose", L"save", L"!click ok"});
  EXPECT_EQ(colorInFile(L"Green"), 3);
  EXPECT_EQ(colorInFile(L"Shared"), 7);
  EXPECT_NE(shown().find(L"\"Shared\" was changed in this drawing only"), std::wstring::npos) << shown();
  EXPECT_EQ(shown().find(L"\"Green\" was changed"), std::wstring::npos);
  EXPECT_FALSE(layerIn(open(), L"Green")) << "it came for the edit";
  EXPECT_EQ(layerIn(open(), L"Shared")->color().colorIndex(), 1);
  {
    KxDbDatabase file(false);
    ASSERT_EQ(file.readDwgFile(L"face.dwg"), Kstx::eOk);
    const KxDbObjectPointer<KxDbLinetypeTableRecord> lines(layerIn(file, L"Green")->linetypeObjectId());
    ASSERT_TRUE(lines);
    EXPECT_EQ(lines->getName(), L"Dashed");
  }

  // Takes back refclose and both color changes, so the edit is open with Green in its old color.
  // Saving now has to write this to the file over the 3 from before.
  type({L"u", L"u", L"u", L"refclose", L"save", L"!click ok"});
  EXPECT_EQ(colorInFile(L"Green"), 7) << "as undo has left it" << shown();

  for (const bool isSavedBefore : {false, true}) {
    type({L"-refedit 1,0", L"ok", L"", L"", L"-layer color 5 Green", L""});
    // In this round the color has already reached the file when the edit is reopened, so
    // discarding has to put 7 back there, and not just drop the layer here.
    if (isSavedBefore) type({L"refclose", L"save", L"!click ok", L"u"});
    type({L"refclose", L"discard", L"!click ok"});
    EXPECT_EQ(colorInFile(L"Green"), 7) << isSavedBefore;
    EXPECT_FALSE(layerIn(open(), L"Green"));
  }
  type({L"-refedit 1,0", L"ok", L"", L""});
  EXPECT_TRUE(layerIn(open(), L"Green")) << shown();

  // Discarding an end that had changed nothing leaves the file what earlier edits have saved.
  type({L"-layer color 5 Green", L"", L"refclose", L"save", L"!click ok"});
  type({L"-refedit 1,0", L"ok", L"", L"", L"refclose", L"save", L"!click ok", L"u"});
  type({L"refclose", L"discard", L"!click ok"});
  EXPECT_EQ(colorInFile(L"Green"), 5) << shown();
}

TEST_F(ReferenceEditing, KeepsDrawingsThatShowEachOther) {
  // eye shows face and face shows eye, so following the references would go round without end. The
  // last drawing attaches face and reaches eye through it.
  type({L"circle 0,0 1", L"saveas", L"eye",  L"",        L"new",   L"xattach", L"eye",  L"",
        L"0,0",          L"saveas", L"face", L"",        L"close", L"xattach", L"face", L"",
        L"50,0",         L"qsave",  L"new",  L"xattach", L"face",  L"",        L"0,0"});
  // The reference of face in eye is put out of the edit and taken in again, which mustn't be
  // refused or make a second one.
  type({L"-refedit 1,0", L"ok", L"", L"", L"copy 1,0", L"", L"0,0 0,9", L"refset remove 51,0", L"",
        L"refset add 51,0", L"", L"refclose", L"save", L"!click ok"});
  const auto count = [](const KxDbDatabase& in) {
    return KxDbObjectPointer<KxDbBlockTableRecord>(in.modelSpaceId())->entityIds().length();
  };
  EXPECT_EQ(count(open()), 1) << shown();
  KxDbDatabase file(false);
  ASSERT_EQ(file.readDwgFile(L"eye.dwg"), Kstx::eOk);
  // These are the circle, its copy and the reference of face.
  EXPECT_EQ(count(file), 3);
}

TEST_F(ReferenceEditing, RefusesWhatWouldDistortTheBlock) {
  type({L"circle 0,0 1", L"block", L"inner", L"0,0", L"all", L"", L"block", L"outer", L"0,0", L"all", L""});
  {
    const KxDbObjectPointer<KxDbBlockReference> outer(newest(), KxDb::kForWrite);
    // Doubles y alone, which would show the circles within as ellipses. Set on outer, it also
    // holds for inner, which is the one picked.
    outer->setScaleFactors({1, 2, 1});
  }
  type({L"-refedit 1,0"});
  EXPECT_TRUE(wasShown(L"非统一比例缩放")) << shown();
  EXPECT_EQ(drawn(), L"");
  // The refusal has left no edit open, so there is nothing to close.
  type({L"refclose"});
  EXPECT_TRUE(wasShown(L"除非参照已用 REFEDIT 命令提取"));
}

TEST_F(ReferenceEditing, LetsTheUserChooseInADialog) {
  type({L"circle 0,0 1", L"block", L"inner", L"0,0", L"all", L"", L"circle 5,0 1", L"block", L"outer", L"0,0",
        L"all", L"", L"refedit 1,0", L"!click ok"});
  EXPECT_EQ(drawn(), L"0,0 ") << shown();
  type({L"refedit"});
  EXPECT_TRUE(wasShown(L"inner 已经提取用于编辑"));
  // Without a choice the dialog takes the innermost reference, as above. Naming outer brings its
  // own circle at 5,0, and inner comes out as a reference, which drawn() doesn't list.
  type({L"refclose", L"discard", L"!click ok", L"refedit 1,0", L"!set 42854 outer", L"!click ok"});
  EXPECT_EQ(drawn(), L"5,0 ") << shown();
}

TEST_F(ReferenceEditing, ShowsLayerZeroOfTheBlockAsTheReferenceDoes) {
  type({L"circle 0,0 1", L"block", L"lamp", L"0,0", L"all", L"", L"erase all", L""});
  // Objects on layer 0 of a block take on the layer of their reference, so the lamp is visible on
  // Lamps although layer 0 is frozen. Taken out for the edit, the circle has to stay visible in
  // the same way.
  type({L"-layer make", L"Lamps", L"", L"-insert", L"lamp", L"10,0", L"-layer freeze", L"0", L"",
        L"-refedit 11,0", L"ok", L"", L""});
  EXPECT_EQ(shownEntities(open()).size(), 2u) << "the circle, and what is left of the reference";
  type({L"move 11,0", L"", L"0,0 5,0", L"refclose", L"save", L"!click ok"});
  EXPECT_EQ(inBlock(open(), L"lamp"), L"5,0 ") << shown();
}

// A block that only shows what a file held makes room for what the file holds now.
TEST_F(ReferenceEditing, MakesABlockThatCameFromAFileTheUsersOwn) {
  Document& shownIn = *host.documents.current();
  // Writes a new version of the same file from a drawing of its own, then returns to the first one
  // and inserts it there. Erasing before that leaves the older blocks without references.
  const auto insertNew = [&](const wchar_t* circle) {
    Document& stamp = host.documents.create();
    type({circle});
    ASSERT_EQ(stamp.database->saveAs(L"C:\\stamp.dwg"), Kstx::eOk);
    host.documents.close(stamp);
    host.documents.activate(&shownIn);
    type({L"erase all", L"", L"insert", L"C:\\stamp.dwg", L"0,0"});
  };
  insertNew(L"circle 0,0 5");
  // The edit makes stamp differ from its file on purpose. From here on it is the user's work and
  // may not be overwritten by a later insertion.
  type({L"-refedit 5,0", L"ok", L"", L"", L"circle 20,0 2", L"refclose", L"save", L"!click ok"});
  ASSERT_EQ(inBlock(open(), L"stamp"), L"0,0 20,0 ") << shown();
  for (const wchar_t* circle : {L"circle 0,0 6", L"circle 0,0 7", L"circle 0,0 8"}) insertNew(circle);
  // The edited block has made way under another name with its contents intact. If each of the
  // three later versions had stayed as well, there would be four blocks, up to stamp (4).
  EXPECT_EQ(inBlock(open(), L"stamp (2)"), L"0,0 20,0 ") << shown();
  EXPECT_TRUE(recordNamed(open(), KxDbBlockTable::desc(), L"stamp (4)").isNull()) << shown();
}

}  // namespace
