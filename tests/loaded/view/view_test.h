/*
 * Gives tests of a view a drawing whose scale is known: two pixels to a unit, with pixel (600,
 * 400) at world (300, 200). The constructor sets the view and passes it on to the drawing, so that
 * commands start from the same picture that the assertions count on. The helpers go through the
 * view's own device matrix in both directions, and cameras are compared by a tolerance that grows
 * with the view.
 */
#pragma once

#include "host/kxcore/documents.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxgs/camera.h"
#include "host/kxgs/gs_view.h"
#include "host/view/drawing_view.h"
#include "kxbase/string.h"
#include "kxcore/zoom.h"
#include "tests/support/host_test.h"
#include "tests/support/module.h"

// A new drawing whose view shows 1200 x 800 pixels of 600 x 400 units around (300, 200).
class ViewTest : public DocumentTest {
 protected:
  ViewTest() {
    // The eye is one unit above the target, so the sight runs straight down on the XY plane.
    view.setView({300, 200, 1}, {300, 200, 0}, KxGeVector3d::kYAxis, 600, 400);
    const UnnoticedChange unnoticed(*drawing.database);
    vrPropagateActiveViewChanges(&drawing.view.surface, drawing.database.get(), false, 0, false, false,
                                 nullptr);
  }

  KxGePoint3d worldAt(double x, double y) const {
    return view.worldToDeviceMatrix().inverse() * KxGePoint3d{x, y, 0};
  }
  void expectUnder(double x, double y, const KxGePoint3d& world) const {
    const KxGePoint3d at = view.worldToDeviceMatrix() * world;
    EXPECT_NEAR(at.x, x, 1e-6);
    EXPECT_NEAR(at.y, y, 1e-6);
  }

  LoadedModule module{host, kModulePath};
  GsView& view = drawing.view.surface.views.ofModel();
};

// Within 1e-9 of the size of the view.
inline void expectSame(const Camera& a, const Camera& b) {
  // A view 400 units high allows 4e-7 here. The up vector is compared with a fixed 1e-9 below, as
  // a direction doesn't grow with the picture.
  const double tolerance = b.fieldHeight * 1e-9;
  EXPECT_LT(a.position.distanceTo(b.position), tolerance);
  EXPECT_LT(a.target.distanceTo(b.target), tolerance);
  EXPECT_LT((a.up - b.up).length(), 1e-9);
  EXPECT_NEAR(a.fieldWidth, b.fieldWidth, tolerance);
  EXPECT_NEAR(a.fieldHeight, b.fieldHeight, tolerance);
}
