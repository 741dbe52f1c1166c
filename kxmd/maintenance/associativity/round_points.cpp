/*
 * Fits radial, diametric and large radial dimensions to new points on their arc or circle. When
 * everything made the same move, the dimension is shifted as a whole; otherwise the points are
 * rebuilt so that the dimension line keeps its direction or the parts their distances to each
 * other. The diametric and large radial ones work through ContextData, which applies one test or
 * change to the data of each scale.
 */
#include <vector>

#include "kxbase/registry.h"
#include "kxdb/dimension_services.h"
#include "maintenance/associativity/apply_points.h"

namespace {

// The dimension's own data and those for scales at which it looks different.
class ContextData {
 public:
  explicit ContextData(KxDbDimension& dimension)
      : dimension_(dimension),
        services_(static_cast<KxDbDimensionServices*>(kxrxGetService(KxDbDimensionServices::kNumber))),
        contexts_(services_ ? services_->contexts(dimension) : KxArray<int>()) {
    // A dimension without scales of its own still gets one round, for its own data. Without the
    // service the list stays empty, so the loops below never use the null pointer.
    if (contexts_.isEmpty() && services_) contexts_.append(KxDbDimensionServices::kNoContext);
  }

  template <typename Test>
  bool all(Test test) const {
    for (const int context : contexts_)
      if (!test(services_->data(dimension_, context))) return false;
    return true;
  }
  template <typename Change>
  void change(Change change) {
    // Works on a copy that is written back for each context, so a change takes effect only through
    // setData().
    for (const int context : contexts_) {
      KxDbDimensionData data = services_->data(dimension_, context);
      change(data);
      services_->setData(dimension_, context, data);
    }
  }

 private:
  // The order of these members matters: contexts_ is initialised from services_.
  KxDbDimension& dimension_;
  KxDbDimensionServices* services_;
  KxArray<int> contexts_;
};

// Text that the user placed keeps its place beside the chord point; beside a circle it stays where it is.
bool followsChord(const KxDbDimensionData& data, bool isOnCircle) {
  return !data.isUsingDefaultTextPosition && !isOnCircle;
}

}  // namespace

void applyPoints(KxDbRadialDimension& dimension, const AssocPoints& points, bool isOnCircle) {
  const KxGePoint3d chord = dimension.chordPoint(), center = dimension.center();
  if (movesAsAWhole(dimension, {{chord, points[0]}, {center, points[1]}})) return;
  const KxGeVector3d way = chord - center, textOffset = dimension.textPosition() - chord;
  // Only the distance is taken from the new points; the direction stays that of the old radius.
  // With the centre staying at (0,0), a chord point at (5,0) and a new one at (0,8), the result is
  // (8,0). Without an old direction the new point is used directly.
  const KxGePoint3d now =
      way.length() <= kZero ? points[0] : points[1] + way * (points[1].distanceTo(points[0]) / way.length());
  dimension.setCenter(points[1]);
  dimension.setChordPoint(now);
  if (!dimension.isUsingDefaultTextPosition() && !isOnCircle) dimension.setTextPosition(now + textOffset);
}

void applyPoints(KxDbDiametricDimension& dimension, const AssocPoints& points, bool isOnCircle) {
  ContextData contexts(dimension);
  const PointMove move{dimension.chordPoint(), points[0]};
  // A shift moves the data of all scales alike, so each scale has to agree with it before it may
  // replace the change below.
  const bool isSameForAll = contexts.all([&](const KxDbDimensionData& data) {
    return areSame({move, {data.chordPoint, points[0]}, {data.farChordPoint, points[2]}});
  });
  if (isSameForAll && movesAsAWhole(dimension, {move})) return;
  // New ends (0,0) and (10,0) give the middle (5,0) and radius 5. A scale whose line runs
  // vertically, chord point on top, then gets (5,5) and (5,-5).
  const KxGePoint3d middle = points[0] + (points[2] - points[0]) * 0.5;
  const double radius = points[0].distanceTo(points[2]) / 2;
  contexts.change([&](KxDbDimensionData& data) {
    // Taken before the chord points are overwritten, as both depend on the old ones.
    const KxGeVector3d across = data.chordPoint - data.farChordPoint,
                       textOffset = data.textPosition - data.chordPoint;
    const bool hasDirection = across.length() > kZero;
    data.chordPoint = hasDirection ? middle + across.normal() * radius : points[0];
    data.farChordPoint = hasDirection ? middle - across.normal() * radius : points[2];
    if (followsChord(data, isOnCircle)) data.textPosition = data.chordPoint + textOffset;
  });
}

void applyPoints(KxDbRadialDimensionLarge& dimension, const AssocPoints& points) {
  ContextData contexts(dimension);
  const PointMove move{dimension.center(), points[1]};
  const bool isSameForAll = contexts.all([&](const KxDbDimensionData& data) {
    return areSame({move, {data.chordPoint, points[0]}});
  });
  if (isSameForAll && movesAsAWhole(dimension, {move})) return;
  dimension.setCenter(points[1]);
  contexts.change([&](KxDbDimensionData& data) {
    // Fixed before the loop, whose first step already changes the chord point. A chord point going
    // from (5,0) to (7,0) takes a jog at (3,1) to (5,1).
    const KxGeVector3d way = points[0] - data.chordPoint;
    for (KxGePoint3d* point : {&data.chordPoint, &data.textPosition, &data.overrideCenter, &data.jogPoint})
      *point = *point + way;
  });
}
