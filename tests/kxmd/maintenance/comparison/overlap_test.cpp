/*
 * Compares random sets of curves and checks which stretches of them are found to coincide. One
 * test splits each curve into unique and common parts and samples points along it, with covers()
 * as an independent geometric answer. The other demands that comparing two whole sets finds
 * exactly what comparing all their pairs finds. Findings gather in the overlap entities
 * themselves, so all comparisons must run before anything is split or read, and each way of
 * comparing needs entities of its own.
 */
#include <numbers>
#include <set>

#include "kxdb/arc.h"
#include "kxdb/ellipse.h"
#include "kxdb/polyline.h"
#include "maintenance/comparison/overlap.h"
#include "tests/support/host_test.h"
#include "tests/support/random_numbers.h"

namespace {

constexpr double kFullTurn = 2 * std::numbers::pi;

// Random curves that share a few lines and circles, far from the origin too.
class OverlapTest : public HostTest {
 protected:
  using Curves = std::vector<std::unique_ptr<KxDbCurve>>;

  int below(int limit) { return static_cast<int>(random_() % static_cast<unsigned>(limit)); }

  std::unique_ptr<KxDbCurve> anyCurve(const KxGeVector3d& offset) {
    const KxGeVector3d along{0.8, 0.6, 0};
    // There are only two rows, 10 apart, and everything on a row starts from the same origin and
    // direction, which makes coincidences frequent.
    const KxGePoint3d origin = KxGePoint3d() + offset + KxGeVector3d{0, 10.0 * below(2), 0};
    // The direction has length 1, so whole steps are whole distances. A line from 2 to 5 and one
    // from 4 to 8 share the stretch from 4 to 5.
    const auto on = [&](int at) { return origin + along * at; };
    const double from = below(12) * kFullTurn / 12, turn = (1 + below(12)) * kFullTurn / 12;
    switch (below(5)) {
      case 0: {
        auto line = std::make_unique<KxDbLine>();
        const int start = below(10);
        line->setStartPoint(on(start));
        line->setEndPoint(on(start + 1 + below(5)));
        return line;
      }
      case 1: {
        if (turn >= kFullTurn) {
          auto circle = std::make_unique<KxDbCircle>();
          circle->setCenter(origin);
          circle->setRadius(3);
          return circle;
        }
        auto arc = std::make_unique<KxDbArc>();
        arc->setCenter(origin);
        arc->setRadius(3);
        arc->setStartAngle(from);
        // Wrapped into one turn: from 11/12 with a turn of 3/12 the arc ends at 2/12. The ellipse
        // below keeps its end angle unwrapped, at 14/12.
        arc->setEndAngle(std::fmod(from + turn, kFullTurn));
        return arc;
      }
      case 2: {
        auto ellipse = std::make_unique<KxDbEllipse>();
        ellipse->setCenter(origin);
        ellipse->setMajorAxis({2, 0, 0});
        ellipse->setRadiusRatio(0.5);
        ellipse->setStartAngle(turn >= kFullTurn ? 0 : from);
        ellipse->setEndAngle(turn >= kFullTurn ? kFullTurn : from + turn);
        return ellipse;
      }
      // Takes two of the five draws, so polylines come up twice as often as each other kind.
      default: {
        auto polyline = std::make_unique<KxDbPolyline>();
        KxArray<KxDbPolylineVertex> vertices;
        const int start = below(8);
        const KxGePoint3d a = on(start), b = on(start + 3), c = b + KxGeVector3d{0, 2.0 + below(2), 0};
        vertices.append({{a.x, a.y}, below(3) == 0 ? 1.0 : 0.0});
        vertices.append({{b.x, b.y}, 0});
        vertices.append({{c.x, c.y}, 0});
        // One polyline in eight goes on in a zigzag of 40 more vertices: i = 40 gives c.x and c.y
        // + 1, i = 39 gives c.x + 1 and c.y + 2, up to c.y + 40.
        for (int i = below(8) == 0 ? 40 : 0; i > 0; --i) vertices.append({{c.x + i % 2, c.y + 41 - i}, 0});
        polyline->setVertices(vertices);
        polyline->setClosed(below(2) == 0);
        return polyline;
      }
    }
  }

  // Keeps the order of the curves, so that entity i belongs to curve i. The entities come without
  // findings, which overlapEntities() and overlapSets() then add.
  OverlapEntities entities(const Curves& curves, const KxGeTol& tolerance) {
    OverlapEntities all;
    for (const auto& curve : curves)
      all.push_back(createOverlapEntity(KxDbObjectId(), kxdbGeCurveOf(*curve), tolerance));
    return all;
  }

 private:
  RandomNumbers random_;
};

bool holds(const KxDbCurve& curve, const KxGePoint3d& point, double within) {
  for (const KxDbCurvePiece& piece : curve.pieces())
    if (piece.pointAt(piece.paramNear(point)).distanceTo(point) <= within) return true;
  return false;
}

// The cast needs each part to be a curve.
int partsAt(const OverlapParts& parts, const KxGePoint3d& point, double within) {
  int count = 0;
  for (const auto& part : parts) count += holds(static_cast<const KxDbCurve&>(*part), point, within);
  return count;
}

// Only curves of one kind coincide, of polylines their segments. Far from the origin others that touch or
// cross there lie as near.
bool isSameShape(const KxDbCurvePiece& a, const KxDbCurvePiece& b) {
  constexpr double kNear = 1e-3;
  const auto isRound = [](const KxDbCurvePiece& piece) {
    return std::abs(piece.u.length() - piece.v.length()) < 1e-6;
  };
  if (a.isStraight() != b.isStraight()) return false;
  // The cross product of two unit vectors has the sine of their angle as its length, so lines
  // running in opposite directions count as one shape too.
  if (a.isStraight()) return a.u.normal().crossProduct(b.u.normal()).length() < kNear;
  return isRound(a) == isRound(b) && a.origin.distanceTo(b.origin) < kNear &&
         std::abs(a.u.length() - b.u.length()) < kNear;
}

// Tells whether a curve of the other set runs along the piece at this place. It looks a little to
// both sides of the parameter, so a curve that merely ends or touches there does not count, and
// the same curve piece has to hold both points.
bool covers(const std::vector<std::unique_ptr<KxDbCurve>>& curves, const KxDbCurvePiece& piece, double param,
            double within) {
  for (const auto& curve : curves)
    for (const KxDbCurvePiece& other : curve->pieces()) {
      const auto isOn = [&](double at) {
        const KxGePoint3d point = piece.pointAt(at);
        return other.pointAt(other.paramNear(point)).distanceTo(point) <= within;
      };
      const double near = (piece.end - piece.start) * 1e-5;
      if (isSameShape(piece, other) && isOn(param - near) && isOn(param + near)) return true;
    }
  return false;
}

TEST_F(OverlapTest, EachPlaceComesOutOnceInTheSetToWhichItBelongs) {
  for (int trial = 0; trial < 600; ++trial) {
    const double away = trial % 2 ? 5'000'000.123 : 0;
    const KxGeVector3d offset{away, away / 3, 0};
    KxGeTol tolerance;
    // Coordinates near 5,000,000 are coarser, so the tolerance grows to about 5e-7 there unless
    // the global one is larger already.
    tolerance.equalPoint = std::max(KxGeContext::gTol.equalPoint, 1e-13 * away);
    // Near the origin this is 1e-9, far away about 1e-5.
    const double within = std::max(1e-9, 1e-14 * away * 200);
    Curves sides[2];
    // The limit is drawn again before each curve: the first always comes, a second with odds of
    // two in three, a third with one in three after that, and never a fourth.
    for (Curves& side : sides)
      for (int i = 0; i < 1 + below(3); ++i) side.push_back(anyCurve(offset));
    const auto base = entities(sides[0], tolerance), compared = entities(sides[1], tolerance);
    for (const auto& a : base)
      for (const auto& b : compared) overlapEntities(*a, *b);
    // Coinciding is mutual, so each set is split and checked against the curves of the other.
    for (const bool isBase : {true, false}) {
      const auto& own = isBase ? base : compared;
      for (std::size_t i = 0; i < own.size(); ++i) {
        OverlapParts unique, common;
        splitByOverlap(*own[i], unique, &common);
        for (const KxDbCurvePiece& piece : sides[isBase ? 0 : 1][i]->pieces())
          for (int sample = 0; sample < 24; ++sample) {
            // The 0.41 keeps the samples off both ends of the piece: they run from 0.41/24 to
            // 23.41/24 of its length.
            const double param = piece.start + (piece.end - piece.start) * (sample + 0.41) / 24;
            const KxGePoint3d point = piece.pointAt(param);
            const int shared = partsAt(common, point, within), single = partsAt(unique, point, within);
            const bool isShared = covers(sides[isBase ? 1 : 0], piece, param, within);
            ASSERT_EQ(shared > 0, isShared) << "trial " << trial << " at " << point.x << "," << point.y;
            ASSERT_EQ(single > 0, !isShared) << "trial " << trial << " at " << point.x << "," << point.y;
          }
      }
    }
  }
}

using Stretches = std::multiset<std::pair<double, double>>;

// Brings the findings into a form that can be compared. The stretches are sorted, so the order in
// which they were found does not matter, but one that was found twice still counts twice.
std::vector<std::pair<bool, Stretches>> foundOf(const OverlapEntities& entities) {
  std::vector<std::pair<bool, Stretches>> all;
  for (const auto& entity : entities) {
    Stretches& stretches = all.emplace_back(entity->found.whole, Stretches()).second;
    for (int i = 0; i < entity->found.starts.length(); ++i)
      stretches.emplace(entity->found.starts[i], entity->found.ends[i]);
  }
  return all;
}

TEST_F(OverlapTest, SetsHaveInCommonWhatTheirPairsHave) {
  for (int trial = 0; trial < 60; ++trial) {
    const double away = trial % 2 ? 5'000'000.123 : 0;
    KxGeTol tolerance;
    tolerance.equalPoint = std::max(KxGeContext::gTol.equalPoint, 1e-13 * away);
    Curves sides[2];
    // Sixty curves a side, spread over ten columns 4 apart, make 3600 pairs, of which many lie far
    // from each other.
    for (Curves& side : sides)
      for (int i = 0; i < 60; ++i) side.push_back(anyCurve({away + 4.0 * below(10), away / 3, 0}));
    const auto base = entities(sides[0], tolerance), compared = entities(sides[1], tolerance);
    overlapSets(base, compared);
    // Made anew from the same curves, as base and compared already hold the findings of
    // overlapSets().
    const auto first = entities(sides[0], tolerance), second = entities(sides[1], tolerance);
    for (const auto& a : first)
      for (const auto& b : second) overlapEntities(*a, *b);
    // Compared without a tolerance: both ways must arrive at the very same numbers.
    ASSERT_EQ(foundOf(base), foundOf(first)) << "trial " << trial;
    ASSERT_EQ(foundOf(compared), foundOf(second)) << "trial " << trial;
  }
}

}  // namespace
