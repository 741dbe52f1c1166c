/*
 * Compares the extents that a drawing keeps for its current space with a box worked out from
 * scratch by drawing everything. The tests change the drawing through typed commands, undo and
 * redo, or by opening an object directly, and compare after the changes. A box that wasn't renewed
 * after a change shows up as a difference between the two.
 */
#include "host/kxgi/entity_boxes.h"

#include "host/kxcore/documents.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxgi/replay.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "kxdb/text_style.h"
#include "tests/support/host_test.h"

namespace {

class EntityBoxesTest : public DocumentTest {
 protected:
  // What is kept has to be what drawing everything finds.
  void expectRight(const std::wstring& after) {
    const KxDbObjectId space = drawing.database->currentSpaceId();
    Picture all{KxGsView()};
    drawSpace(all, space);
    // The turned axes matter because the box along them can't be had from the upright box: turning
    // its corners would give one that is too large.
    for (const KxGeMatrix3d& axes :
         {KxGeMatrix3d::kIdentity, KxGeMatrix3d::rotation(0.7, KxGeVector3d{1, 2, 3}.normal())}) {
      const Box kept = drawing.database->state().extents.of(space, axes);
      Box found;
      for (const Picture::Element& element : all.elements())
        for (const KxGePoint3d& point : element.points) found.add(axes * point);
      ASSERT_EQ(kept.isEmpty(), found.isEmpty()) << text::toUtf8(after);
      // An empty box has no corners worth comparing, and that both are empty was checked above.
      if (kept.isEmpty()) continue;
      EXPECT_TRUE(kept.least.isEqualTo(found.least, {1e-9, 1e-9})) << text::toUtf8(after);
      EXPECT_TRUE(kept.most.isEqualTo(found.most, {1e-9, 1e-9})) << text::toUtf8(after);
    }
  }
};

TEST_F(EntityBoxesTest, FollowWhatChangesThem) {
  // The edits build on one another, so their order counts: "last" means what the edit before has
  // made. The stretch window from 9,4 to 11,6 catches the end of the line at 10,5 and takes it 70
  // to the right.
  const std::initializer_list<const wchar_t*> edits[] = {
      {L"line 0,0 10,5", L""},
      {L"circle 20,20 3"},
      {L"attdef", L"name", L"Whose?", L"nobody", L"", L"60,5", L"2"},
      {L"block", L"part", L"60,0", L"last", L""},
      {L"insert", L"part", L"100,50", L"a long name"},
      {L"table 0,100 3 2"},
      {L"table write", L"last", L"B2", L"some words that need more room than a row has"},
      {L"dimlinear 0,0 10,5 h 5,-40"},
      {L"stretch 9,4 11,6 0,0 70,0"},
      {L"move 23,20", L"", L"0,0 -300,0"},
      {L"scale all", L"", L"0,0 2"},
      {L"erase last", L""},
  };
  for (const auto& edit : edits) {
    type(edit);
    // The first typed line serves as the label for a failure.
    expectRight(*edit.begin());
  }
  Journal& journal = drawing.database->state().journal;
  // Goes back step by step to the empty drawing, so the kept boxes also have to shrink again. The
  // way forward is checked once, at its end.
  while (journal.canUndo()) {
    journal.undo();
    expectRight(L"undo");
  }
  while (journal.canRedo()) journal.redo();
  expectRight(L"redo");
}

// What is in a block is seen in each of its references, and a style in each of its texts.
TEST_F(EntityBoxesTest, FollowWhatTheyAreMadeOf) {
  type({L"circle 0,0 1", L"block", L"part", L"0,0", L"last", L"", L"insert", L"part", L"50,0"});
  expectRight(L"insert");
  const KxDbObjectPointer<KxDbSymbolTable> blocks(drawing.database->symbolTableId(KxDbBlockTable::desc()));
  KxDbObjectId part;
  blocks->getIdAt(L"part", part);
  // The circle is the one object in the block, hence the index 0.
  const KxDbObjectId circle = KxDbObjectPointer<KxDbBlockTableRecord>(part)->entityIds()[0];
  // Changes the circle in the block and never touches the reference. With the insertion at 50,0,
  // the box of the reference has to grow from 49..51 to 43..57 in x.
  KxDbObjectPointer<KxDbCircle>(circle, KxDb::kForWrite)->setRadius(7);
  expectRight(L"a circle in the block");
  // This setting changes how texts are drawn without a change to any object, so the kept boxes
  // have to follow it too.
  drawing.database->setQtextmode(true);
  expectRight(L"qtextmode");
}

}  // namespace
