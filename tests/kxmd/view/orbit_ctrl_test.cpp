#include "view/orbit_ctrl.h"
#include "host/kxcore/documents.h"
#include "host/kxgi/picture.h"
#include "host/kxgs/gs_view.h"
#include "host/view/drawing_view.h"
#include "kxbase/string.h"
#include "tests/support/host_test.h"

namespace {

using Elements = std::vector<Picture::Element>;

class OrbitAids : public DocumentTest {
 protected:
  OrbitAids() { view.setView({100, 50, 1}, {100, 50, 0}, KxGeVector3d::kYAxis, 270, 180); }

  Elements draw() {
    Picture picture(view);
    picture.draw(aids);
    return picture.elements();
  }

  GsView& view = drawing.view.surface.views.ofModel();
  KxOrbitCtrl aids;
};

TEST_F(OrbitAids, TheArcBallTakesSevenNinthsOfTheSmallerSide) {
  EXPECT_TRUE(draw().empty());
  aids.showArcBall = true;
  const Elements shown = draw();
  ASSERT_EQ(shown.size(), 5u);
  EXPECT_EQ(shown[0].shape, Picture::Element::Outline);
  EXPECT_EQ(shown[0].color.colorIndex(), 3);
  const KxGePoint3d handles[] = {{100, 120, 0}, {100, -20, 0}, {170, 50, 0}, {30, 50, 0}};
  for (const KxGePoint3d& point : shown[0].points) EXPECT_NEAR(point.distanceTo({100, 50, 0}), 70, 1e-9);
  for (std::size_t i = 0; i < 4; ++i)
    for (const KxGePoint3d& point : shown[i + 1].points) EXPECT_NEAR(point.distanceTo(handles[i]), 3.5, 1e-9);
}

TEST_F(OrbitAids, TheCompassStaysWithTheAxesOfTheUser) {
  aids.showCompass = true;
  const Elements plan = draw();
  ASSERT_EQ(plan.size(), 3u * 48 + 5);
  EXPECT_EQ(plan[0].points.size(), 1u) << "ticks seen from their end are dots";
  EXPECT_EQ(plan[48].points.size(), 2u);
  const KxGePoint3d x = plan[3 * 48].points[0] + (plan[3 * 48].points[1] - plan[3 * 48].points[0]) * 0.5;
  EXPECT_NEAR(x.distanceTo({173.5, 50, 0}), 0, 1e-9);

  view.setView({0, -9, 0}, {0, 0, 0}, KxGeVector3d::kZAxis, 270, 180);
  drawing.database->setUcsxdir(KxGeVector3d::kYAxis);
  drawing.database->setUcsydir(-KxGeVector3d::kXAxis);
  const Elements front = draw();
  EXPECT_EQ(front[0].points.size(), 2u);
  EXPECT_EQ(front[48].points.size(), 1u) << "the user's x axis points into the screen";
  for (std::size_t i = 0; i < 3 * 48; ++i)
    EXPECT_NEAR(front[i].points[0].distanceTo({100, 50, 0}), 70, 0.1) << "where it was first shown";
}

}  // namespace
