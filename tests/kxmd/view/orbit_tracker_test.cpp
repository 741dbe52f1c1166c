#include "view/orbit_tracker.h"
#include "access/cursors.h"
#include "host/kxcore/documents.h"
#include "host/kxgs/gs_view.h"
#include "host/view/drawing_view.h"
#include "kxbase/string.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "tests/support/host_test.h"
#include "view/orbit_spin.h"

namespace {

class OrbitTracker : public DocumentTest {
 protected:
  OrbitTracker() { look({0, 0, 1}, KxGeVector3d::kYAxis); }
  ~OrbitTracker() override { orbitSpinState = {}; }

  void look(const KxGeVector3d& from, const KxGeVector3d& up) {
    view.setView(KxGePoint3d() + from, {}, up, 270, 180);
  }
  KxGePoint3d worldAt(double x, double y) const {
    return view.viewingMatrix().inverse() * KxGePoint3d{x, y, 0};
  }

  GsView& view = drawing.view.surface.views.ofModel();
};

TEST_F(OrbitTracker, StaysAtAPoleThatTheViewHasPassedByAHair) {
  for (const double hair : {1e-4, 1e-7, 1e-9})
    for (const int pole : {1, -1}) {
      const KxGeVector3d up{0, 1.0 * pole, 0};
      CVr3dOrbitTracker tracker(&drawing.view, KxGePoint3d(), OrbitMode::Constrained, false);
      look({0, 0, 1.0 * pole}, up);
      tracker.beginDrag(&view, {});
      look({0, std::sin(hair), pole * std::cos(hair)}, up);
      tracker.beginDrag(&view, {});
      tracker.track(worldAt(0, -80 * pole));
      EXPECT_NEAR(view.position().z, pole, 1e-6) << hair;
      EXPECT_NEAR((view.upVector() - up).length(), 0, 1e-3) << hair;
    }
}

TEST_F(OrbitTracker, GoesOnWithASpinFromThePointThatBeganIt) {
  look({1, 2, 3}, KxGeVector3d::kZAxis);
  orbitSpinState = {{70, 0, 0}, KxGeVector3d::kZAxis, 0.1, true};
  CVr3dOrbitTracker tracker(&drawing.view, KxGePoint3d(), OrbitMode::Continuous, false);
  tracker.resumeSpin();
  EXPECT_EQ(tracker.cursorId({}), kOrbitUpCursor);
  tracker.onTick();
  EXPECT_NEAR(std::atan2(view.position().y, view.position().x), std::atan2(2, 1) + 0.1, 1e-9);
}

TEST_F(OrbitTracker, TakesItsAidsAlong) {
  std::make_unique<CVr3dOrbitTracker>(&drawing.view, KxGePoint3d(), OrbitMode::Free, false).reset();
  EXPECT_EQ(host.machine.ledger.count(L"reference"), 0);
}

}  // namespace
