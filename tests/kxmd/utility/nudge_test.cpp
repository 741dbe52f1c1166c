/*
 * Moves chosen circles with ctrl and the arrow keys and measures the way in screen pixels, so that
 * the same expectations hold in any view.
 */
#include "host/kxcore/choice.h"
#include "host/kxcore/document_context.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/drawings.h"
#include "kxcore/coordinates.h"
#include "kxdb/curves.h"
#include "tests/support/command_test.h"

namespace {

class Nudge : public CommandTest {
 protected:
  KxGePoint3d pixelOf(KxDbObjectId id) const {
    return vrtfWorld2Screen(nullptr, nullptr) * liveObject<KxDbCircle>(id)->center();
  }
};

TEST_F(Nudge, MovesByOnePixelForEachKeyAndComesBackAtOnce) {
  // Zoomed in, tilted and scaled down, a pixel is a different distance in the drawing each time.
  for (const wchar_t* view : {L"zoom window 0,0 50,30", L"-view _seiso", L"zoom 0.3x"}) {
    type({view, L"circle 0,0 1"});
    const KxDbObjectId id = newest();
    const KxGePoint3d before = pixelOf(id), place = liveObject<KxDbCircle>(id)->center();
    drawing.context.choice.set({id});
    // Three presses with a single release, as when a key is held down.
    type({L"!keydown ctrl", L"!keydown right", L"!keydown right", L"!keydown right", L"!keyup right",
          L"!keyup ctrl"});
    EXPECT_NEAR(pixelOf(id).x, before.x + 3, 1e-6) << shown();
    EXPECT_NEAR(pixelOf(id).y, before.y, 1e-6);
    type({L"!key ctrl+up"});
    // Screen y grows downwards, so up means one less.
    EXPECT_NEAR(pixelOf(id).y, before.y - 1, 1e-6);
    type({L"u"});
    EXPECT_NEAR(pixelOf(id).y, before.y, 1e-6);
    // The second undo takes back all three moves to the right together.
    type({L"u"});
    EXPECT_TRUE(liveObject<KxDbCircle>(id)->center().isEqualTo(place));
  }
}

TEST_F(Nudge, LeavesLockedLayersAndOtherKeysAlone) {
  type({L"circle 0,0 1"});
  const KxDbObjectId id = newest();
  drawing.context.choice.set({id});
  // Without ctrl, the arrow must not move anything.
  type({L"!key right"});
  type({L"-layer lock 0", L""});
  drawing.context.choice.set({id});
  type({L"!key ctrl+right"});
  EXPECT_TRUE(liveObject<KxDbCircle>(id)->center().isEqualTo({}));
}

}  // namespace
