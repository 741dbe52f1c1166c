/*
 * Checks that commands leave the objects of a locked layer where they are and can still copy them.
 * The fixture draws one circle on a locked layer and one on an open layer; a test then types
 * commands and compares the circles in the current space with a short text. The cases share one
 * drawing, so drawCircles restores the start after each of them.
 */
#include "host/kxcore/documents.h"
#include "host/kxdb/drawing_state.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "kxdb/database.h"
#include "tests/support/host_test.h"

namespace {

// A small circle on a locked layer, and a large one that isn't.
class LockedLayers : public DocumentTest {
 protected:
  LockedLayers() { drawCircles(); }
  // Tower is unlocked before the erase, or the small circle of the case before would stay. It is
  // locked again once the new one is drawn.
  void drawCircles() {
    type({L"-layer make", L"Tower", L"unlock", L"Tower", L"", L"erase all", L"", L"circle 0,0 1"});
    type({L"-layer set", L"0", L"lock", L"Tower", L"", L"circle 0,0 2"});
  }
  // Where they lie, and how large they are.
  std::wstring circles() {
    std::wstring all;
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->currentSpaceId());
    for (const KxDbObjectId& id : space->entityIds())
      if (const KxDbObjectPointer<KxDbCircle> circle(id); circle)
        all += text::format(L"%g:%g ", circle->center().x, circle->radius());
    return all;
  }
};

TEST_F(LockedLayers, KeepTheirObjectsAndLetThemBeCopied) {
  // Each circle reads as x:radius. Mirrored at x = 5 with the originals erased, the large circle
  // goes from 0 to 10 and reads 10:2, while the locked one stays 0:1.
  const struct {
    std::initializer_list<const wchar_t*> steps;
    const wchar_t* left;
    bool complains = true;
  } cases[] = {
      {{L"copy all", L"", L"0,0 50,0"}, L"0:1 0:2 50:1 50:2 ", false},
      {{L"mirror all", L"", L"5,0 5,10 no"}, L"0:1 0:2 10:1 10:2 ", false},
      {{L"mirror all", L"", L"5,0 5,10 yes"}, L"0:1 10:2 "},
      {{L"move all", L"", L"0,0 50,0"}, L"0:1 50:2 "},
      {{L"stretch 9,9 -9,-9 0,0 50,0"}, L"0:1 50:2 "},
      {{L"erase all", L""}, L"0:1 "},
      {{L"block", L"tower", L"0,0", L"all", L""}, L"0:1 "},
      {{L"draworder 1,0", L"", L"front"}, L"0:2 0:1 ", false},
  };
  for (const auto& [steps, left, complains] : cases) {
    // The transcript grows from case to case, so the message is looked for behind this length.
    const std::size_t before = shown().size();
    type(steps);
    EXPECT_EQ(circles(), left) << text::toUtf8(*steps.begin());
    EXPECT_EQ(shown().find(L"The object is on a locked layer.", before) != std::wstring::npos, complains)
        << text::toUtf8(*steps.begin());
    drawCircles();
  }
}

TEST_F(LockedLayers, KeepTheirObjectsFromBecomingABlockOrALink) {
  type({L"block", L"tower", L"0,0", L"1,0", L"", L"hyperlink 1,0", L"", L"plan.txt", L"Plan", L"list 1,0",
        L""});
  EXPECT_EQ(circles(), L"0:1 0:2 ");
  EXPECT_EQ(entityCount(), 2);
  EXPECT_EQ(shown().find(L"hyperlink: Plan"), std::wstring::npos) << shown();
}

TEST_F(LockedLayers, LeaveNothingToTakeBackWhereNothingMoved) {
  type({L"erase 2,0", L"", L"stretch 9,9 -9,-9 0,0 50,0"});
  // One step back has to return the large circle: the stretch found just the locked one and may
  // not leave a step of its own.
  drawing.database->state().journal.undo();
  EXPECT_EQ(circles(), L"0:1 0:2 ") << shown();
}

}  // namespace
