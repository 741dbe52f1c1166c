#include "kxdb/curves.h"

#include <numbers>

#include "kxdb/arc.h"
#include "kxdb/ellipse.h"
#include "kxdb/other_curves.h"
#include "kxdb/polyline.h"
#include "kxdb/subentity.h"
#include "tests/host/kxdb/drawing_test.h"

namespace {

constexpr double kHalfTurn = std::numbers::pi;
using Points = KxArray<KxGePoint3d>;

class CurvesTest : public DrawingTest {
 protected:
  template <typename Class>
  static std::unique_ptr<Class> round(const KxGePoint3d& center, double radius) {
    auto made = std::make_unique<Class>();
    made->setCenter(center);
    made->setRadius(radius);
    return made;
  }
  static std::unique_ptr<KxDbLine> line(const KxGePoint3d& from, const KxGePoint3d& to) {
    auto made = std::make_unique<KxDbLine>();
    made->setStartPoint(from);
    made->setEndPoint(to);
    return made;
  }
};

// A point that a curve gives for a parameter lies there again after any transformation.
TEST_F(CurvesTest, PointsKeepTheirParameters) {
  std::vector<std::unique_ptr<KxDbCurve>> curves;
  curves.push_back(line({1, 2, 3}, {4, 6, 3}));
  auto arc = round<KxDbArc>({5, 5, 0}, 2);
  arc->setStartAngle(5);
  arc->setEndAngle(1);
  curves.push_back(std::move(arc));
  auto polyline = std::make_unique<KxDbPolyline>();
  polyline->setVertices({{{0, 0}, 0}, {{4, 0}, -0.5}, {{4, 4}, 1.5}, {{0, 4}, 0}});
  polyline->setClosed(true);
  curves.push_back(std::move(polyline));
  auto spline = std::make_unique<KxDbSpline>();
  spline->setControlPoints({{0, 0, 0}, {1, 5, 0}, {6, 5, 2}, {7, 0, 0}});
  curves.push_back(std::move(spline));

  const KxGeMatrix3d mirrored{{{-1, 0, 0, 3}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}}};
  const KxGeMatrix3d changes[] = {
      {}, mirrored, KxGeMatrix3d::rotation(2, {1, 2, 3}, {4, 5, 6}), KxGeMatrix3d::scaling(3)};
  for (const auto& curve : curves)
    for (const KxGeMatrix3d& change : changes) {
      KxDbEntity* copy = nullptr;
      ASSERT_EQ(curve->getTransformedCopy(change, copy), Kstx::eOk);
      const std::unique_ptr<KxDbEntity> owned(copy);
      const auto& placed = static_cast<const KxDbCurve&>(*copy);
      double start = 0, end = 0, from = 0, to = 0;
      ASSERT_EQ(curve->getStartParam(start), Kstx::eOk);
      ASSERT_EQ(curve->getEndParam(end), Kstx::eOk);
      placed.getStartParam(from);
      placed.getEndParam(to);
      for (int i = 0; i <= 12; ++i) {
        KxGePoint3d point, same;
        double param = 0;
        ASSERT_EQ(curve->getPointAtParam(start + (end - start) * i / 12, point), Kstx::eOk);
        ASSERT_EQ(placed.getPointAtParam(from + (to - from) * i / 12, same), Kstx::eOk);
        EXPECT_LE((change * point).distanceTo(same), 1e-9) << curve->isA()->dxfName() << i;
        EXPECT_EQ(placed.getParamAtPoint(same, param), Kstx::eOk);
        EXPECT_NE(placed.getParamAtPoint(same + KxGeVector3d{0, 0, 40}, param), Kstx::eOk);
      }
    }
}

TEST_F(CurvesTest, MeetWhereTheyCross) {
  const auto circle = round<KxDbCircle>({0, 0, 0}, 5), beside = round<KxDbCircle>({6, 0, 0}, 5);
  const auto across = line({-10, 3, 0}, {10, 3, 0}), inside = line({0, 0, 0}, {1, 0, 0}),
             above = line({0, 5, 9}, {0, 5, 1});
  const auto touching = line({-9, 5, 0}, {9, 5, 0});
  const struct {
    const KxDbCurve &a, &b;
    KxDb::Intersect type;
    Points points;
  } cases[] = {
      {*circle, *across, KxDb::kOnBothOperands, {{-4, 3, 0}, {4, 3, 0}}},
      {*circle, *beside, KxDb::kOnBothOperands, {{3, 4, 0}, {3, -4, 0}}},
      {*circle, *touching, KxDb::kOnBothOperands, {{0, 5, 0}}},
      {*circle, *inside, KxDb::kOnBothOperands, Points()},
      {*inside, *circle, KxDb::kExtendThis, {{-5, 0, 0}, {5, 0, 0}}},
      {*circle, *above, KxDb::kExtendBoth, {{0, 5, 0}}},
      {*across, *touching, KxDb::kExtendBoth, Points()},
  };
  for (const auto& c : cases) {
    Points found;
    ASSERT_EQ(c.a.intersectWith(&c.b, c.type, found), Kstx::eOk);
    EXPECT_EQ(found.length(), c.points.length());
    for (const KxGePoint3d& wanted : c.points)
      EXPECT_TRUE(std::any_of(found.begin(), found.end(),
                              [&](const auto& p) { return p.distanceTo(wanted) < 1e-9; }));
  }
}

TEST_F(CurvesTest, AnUnevenlyScaledCircleIsAnEllipse) {
  KxGeMatrix3d wide;
  wide.entry[0][0] = 3;
  auto circle = round<KxDbCircle>({1, 1, 0}, 2);
  EXPECT_EQ(circle->transformBy(wide), Kstx::eCannotScaleNonUniformly);
  KxDbEntity* copy = nullptr;
  ASSERT_EQ(circle->getTransformedCopy(wide, copy), Kstx::eOk);
  const std::unique_ptr<KxDbEntity> owned(copy);
  ASSERT_TRUE(copy->isKindOf(KxDbEllipse::desc()));
  const auto& ellipse = static_cast<const KxDbEllipse&>(*copy);
  EXPECT_NEAR(ellipse.majorAxis().length(), 6, 1e-9);
  EXPECT_NEAR(ellipse.radiusRatio(), 1.0 / 3, 1e-9);
  double length = 0, end = 0;
  ellipse.getEndParam(end);
  ASSERT_EQ(ellipse.getDistAtParam(end, length), Kstx::eOk);
  EXPECT_NEAR(length, 26.7298, 1e-3);  // by a series
  EXPECT_TRUE(ellipse.isClosed());
}

// PURGE takes curves without a length.
TEST_F(CurvesTest, OnlyWhatHasEndsHasALength) {
  KxDbRay ray;
  double length = 1;
  EXPECT_NE(ray.getDistAtParam(0, length), Kstx::eOk);
  EXPECT_EQ(line({1, 1, 1}, {1, 1, 1})->getDistAtParam(0, length), Kstx::eOk);
  EXPECT_EQ(length, 0);
  const auto circle = round<KxDbCircle>({}, 2);
  EXPECT_EQ(circle->getDistAtParam(kHalfTurn, length), Kstx::eOk);
  EXPECT_NEAR(length, 2 * kHalfTurn, 1e-12);
}

}  // namespace
