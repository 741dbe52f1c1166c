/*
 * Gives a dimension a field as its text, changes the measured circle and the dimension style in
 * turn, and then walks back and forth through the journal. After each change the whole drawing is
 * noted under the number of steps done, and every U and REDO must arrive at the state noted for
 * its number.
 */
#include "host/kxcore/documents.h"
#include "host/kxcore/undo_step.h"
#include "host/kxdb/drawing_state.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/dimension.h"
#include "kxdb/dimension_style.h"
#include "tests/support/command_test.h"
#include "tests/support/contents.h"

namespace {

// A new result changes the text alone, and the lines wait for a step that U takes back.
TEST_F(CommandTest, ADimensionWithAFieldGoesBackToWhatItWas) {
  type({L"circle 350,60 1", L"dimlinear 0,0 100,0 50,3", L"ddedit last", L"!key ctrl+a", L"!key ctrl+f",
        L"!set 40071 对象", L"!set 40072 对象", L"!click 40082", L"!pick 351,60", L"!set 40085 Area",
        L"!click 40075", L"!key ctrl+enter", L""});
  Journal& journal = drawing.database->state().journal;
  // A number without a note would yield an empty string here, so each change must be noted before
  // the walk starts.
  std::map<std::size_t, std::string> states{{journal.done(), contentsOf(*drawing.database)}};
  const auto first = journal.done();
  const KxDbObjectId dimension = newest();
  const auto parts = [&] {
    return KxDbObjectPointer<KxDbBlockTableRecord>(KxDbObjectPointer<KxDbDimension>(dimension)->dimBlockId())
        ->entityIds()
        .length();
  };
  const int before = parts();
  const auto setGap = [&](double gap) {
    // The step encloses the change of the style, so that one U takes it back.
    const UndoStep step(drawing.database.get(), L"style");
    KxDbObjectPointer<KxDbDimStyleTableRecord>(KxDbObjectPointer<KxDbDimension>(dimension)->dimensionStyle(),
                                               KxDb::kForWrite)
        ->setDimexo(gap);
  };
  const auto note = [&] { states[journal.done()] = contentsOf(*drawing.database); };
  // The dimension line is only 3 away from the measured points, so a gap of 10 leaves no room for
  // extension lines. If the new field value redrew the dimension, parts() would drop.
  setGap(10);
  note();
  type({L"scale", L"351,60", L"", L"350,60", L"2"});
  note();
  EXPECT_EQ(parts(), before);
  type({L"circle 0,0 1"});
  note();
  setGap(0.5);
  note();
  // The circle now has a radius of 2, so it is picked at 352,60.
  type({L"scale", L"352,60", L"", L"350,60", L"2"});
  note();
  EXPECT_EQ(parts(), before);
  // The second round takes back what REDO restored, not just the original steps.
  for (int round = 0; round < 2; ++round) {
    while (journal.done() > first) {
      type({L"u"});
      EXPECT_TRUE(contentsOf(*drawing.database) == states[journal.done()]) << journal.done();
    }
    while (journal.canRedo()) {
      type({L"redo"});
      EXPECT_TRUE(contentsOf(*drawing.database) == states[journal.done()]) << journal.done();
    }
  }
}

}  // namespace
