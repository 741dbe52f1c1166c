/*
 * Finds the snap point nearest to the middle of a box around a place in the view. The search
 * overrides the steps of SnapWalk: matters rules out what is far away, offer weighs a point, and
 * passCurve offers the crossings of curves. The best point so far is kept in found, with its
 * distance in least_.
 */
#include "host/kxdb/dimensions/nearest_snap.h"

#include "host/kxdb/curves/geometry_of.h"
#include "host/kxdb/dimensions/snap_walk.h"
#include "host/kxgs/camera_plane.h"
#include "host/view/pixel_distance.h"

double SnapBox::distanceTo(const KxGePoint3d& point) const {
  if (!isBeforeCamera(toBox, point)) return HUGE_VAL;
  const KxGeVector3d away = toBox * point - middle;
  // The largest of the three offsets, so the reach describes a cube: (3, -5, 1) is 5 away.
  return std::max({std::abs(away.x), std::abs(away.y), std::abs(away.z)});
}

namespace {

class NearestSnap : public SnapWalk {
 public:
  explicit NearestSnap(const SnapBox& box)
      : box_(box), toBox_(box.toBox), tellsNothing_(isPerspective(box.toBox)) {
    // Wider than what offer accepts, and the same limit that passesThroughBox uses for curves.
    const double most = 2 * box.reach;
    around_.least = box.middle - KxGeVector3d{most, most, most};
    around_.most = box.middle + KxGeVector3d{most, most, most};
  }

  std::optional<KxGePoint3d> found;

 private:
  static bool isPerspective(const KxGeMatrix3d& transform) {
    const auto& last = transform.entry[3];
    return last[0] != 0 || last[1] != 0 || last[2] != 0 || last[3] != 1;
  }

  // In perspective a transformed box can't rule anything out, so everything is looked at.
  bool matters(const Box& box) const override { return tellsNothing_ || around_.touches(toBox_(box)); }

  bool takes(KxDb::OsnapMode mode) const {
    // A start point is asked for as an end point. Mode n has bit n - 1, so mode 3 tests the value
    // 4.
    return box_.modes & 1 << ((mode == KxDb::kOsModeStart ? KxDb::kOsModeEnd : mode) - 1);
  }

  void offer(KxDb::OsnapMode mode, const KxGePoint3d& at, const SnapWay&) override {
    const double away = takes(mode) ? box_.distanceTo(at) : HUGE_VAL;
    // Written this way round, the test also refuses a distance that isn't a number. goesBefore
    // reads found, so it may run only once there is one.
    if (!(away <= box_.reach) || (found && !goesBefore(away, at))) return;
    least_ = away;
    found = at;
  }

  bool goesBefore(double away, const KxGePoint3d& at) const {
    // Distances this close count as equal, and then the smaller depth decides. With a reach of 10,
    // 2.004 and 2 are a tie.
    const double samePlace = std::max(nearness(box_.middle), box_.reach / 1000);
    if (std::abs(away - least_) > samePlace) return away < least_;
    return box_.depthFromLevel(at) < box_.depthFromLevel(*found);
  }

  bool passesThroughBox(const KxDbCurvePiece& piece) const {
    if (tellsNothing_) return isSeenInBox(piece);
    const KxDbCurvePiece inBox = piece.transformed(box_.toBox);
    return box_.distanceTo(piece.pointAt(inBox.paramNear(box_.middle))) <= 2 * box_.reach;
  }

  // In perspective a piece has another form.
  bool isSeenInBox(const KxDbCurvePiece& piece) const {
    // An endless piece can't be divided into steps, so it is kept.
    if (!piece.isFinite()) return true;
    const int count = piece.isStraight() ? 1 : 64;
    std::vector<KxGePoint3d> points;
    for (int i = 0; i <= count; ++i)
      points.push_back(piece.pointAt(piece.start + (piece.end - piece.start) * i / count));
    // Cut off at the camera first, because points behind it have no usable place in the box.
    for (const std::vector<KxGePoint3d>& part : partsBeforeCamera(box_.toBox, points, false)) {
      std::vector<KxGeVector3d> away;
      for (const KxGePoint3d& point : part) away.push_back(box_.toBox * point - box_.middle);
      if (PixelDistance(away, false).toEdge <= 2 * box_.reach) return true;
    }
    return false;
  }

  void passCurve(const std::vector<KxDbCurvePiece>& pieces, const SnapWay& way) override {
    if (!takes(KxDb::kOsModeIntersec)) return;
    std::vector<KxDbCurvePiece> here;
    std::copy_if(pieces.begin(), pieces.end(), std::back_inserter(here),
                 [&](const KxDbCurvePiece& piece) { return passesThroughBox(piece); });
    // Compared with earlier curves only and added afterwards, so that each pair is met once and no
    // curve is paired with itself.
    for (const KxDbCurvePiece& piece : here)
      for (const KxDbCurvePiece& other : passing_)
        for (const KxGePoint3d& meeting : meetings(piece, {}, other, {}))
          offer(KxDb::kOsModeIntersec, meeting, way);
    passing_.insert(passing_.end(), here.begin(), here.end());
  }

  // Only a reference, so the box has to outlive the search.
  const SnapBox& box_;
  const BoxTransform toBox_;
  const bool tellsNothing_;
  Box around_;
  double least_ = 0;  // of what was found
  std::vector<KxDbCurvePiece> passing_;
};

}  // namespace

std::optional<KxGePoint3d> nearestSnap(const KxDbDatabase& drawing, KxDbObjectId spaceOrViewport,
                                       const KxGePoint3d& point, const SnapBox& box) {
  NearestSnap search(box);
  search.walk(drawing, spaceOrViewport, point);
  return search.found;
}
