/*
 * Draws linear, aligned and ordinate dimensions, singly or in rows, from points that the user
 * gives or that chosen curves have. Each command gathers world points, makes the dimension with
 * addDimension, and then passes its id with the measured points to attachMeasured. addLinear
 * serves single dimensions, those that go on from another, and the rows of QDIM. Going on keeps no
 * state between rounds: the newest linear dimension is looked up in the drawing each time.
 */
#include "host/commands/dimension_commands.h"

#include "host/commands/dimension_input.h"
#include "host/commands/own_commands.h"
#include "host/host.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/selection.h"
#include "host/kxdb/curves/nearness.h"
#include "host/kxdb/dimensions/attaching.h"
#include "host/kxdb/dimensions/following.h"
#include "host/kxdb/dimensions/style.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/entities/facing.h"
#include "kxcore/print.h"
#include "kxdb/curves.h"
#include "kxdb/leader.h"
#include "kxdb/linear_dimensions.h"
#include "kxdb/other_curves.h"
#include "kxdb/viewport.h"

namespace {

KxGeVector3d directionOf(double angle) {
  // The angle counts from the user's x axis: 0 gives that axis and a quarter turn the y axis, both
  // as world directions.
  return kxdbUcs2Wcs(KxGeVector3d{std::cos(angle), std::sin(angle), 0});
}

// The foot of a point on the line through another one.
KxGePoint3d onLine(const KxGePoint3d& point, const KxGePoint3d& through, const KxGeVector3d& along) {
  // The direction must have length 1, or the foot would be off. For (5,7) on the line through
  // (0,2) along (1,0) the foot is (5,2).
  return through + along * (point - through).dotProduct(along);
}

// One that goes on from another shows lengths as that does.
Measured addLinear(const KxGePoint3d& from, const KxGePoint3d& to, const KxGePoint3d& location, double angle,
                   const KxDbDimension* before = nullptr) {
  const KxGeVector3d along = directionOf(angle);
  const KxDbObjectId id = addDimension<KxDbRotatedDimension>([&](KxDbRotatedDimension& dimension) {
    // The caller's angle counts from the user's x axis, the stored one within the plane of the
    // dimension, so it goes by way of the world direction.
    dimension.setRotation(angleInPlane(along, planeNormal()));
    dimension.setXLine1Point(from);
    dimension.setXLine2Point(to);
    // The point on the dimension line that lies straight across from the second measured point,
    // whatever place along the line the user picked.
    dimension.setDimLinePoint(onLine(to, levelWith(to, location), along));
    // Set only where it differs, so that a dimension that already agrees gets no value of its own.
    if (before && before->dimlfac() != dimension.dimlfac()) dimension.setDimlfac(before->dimlfac());
  });
  // Without a dimension before it the id is null and nothing is opened, so the missing one is
  // never read.
  if (const KxDbObjectPointer<KxDbDimension> added(before ? id : KxDbObjectId(), KxDb::kForWrite); added)
    takeUsersFactor(*added, *before);
  return {id, {from, to}};
}

// Whether there is nothing to measure between two points in a direction. The axes are never turned exactly,
// so that it also counts how far apart the points lie across it.
bool areLevel(const KxGePoint3d& from, const KxGePoint3d& to, const KxGeVector3d& along) {
  constexpr double kLeastSlope = 1e-5;
  const KxGeVector3d way = to - from;
  const double apart = std::abs(way.dotProduct(along)),
               across = std::abs(way.dotProduct(planeNormal().crossProduct(along)));
  // Points 1000 apart across the direction count as level up to 0.01 along it. At 100 across, only
  // 0.001 is allowed, unless nearness grants more.
  return apart <= nearness(from) || apart < kLeastSlope * across;
}

// The one in which the points lie apart, if that is only one. Otherwise horizontal when the line lies above
// or below what is measured rather than beside it.
double directionFor(const KxGePoint3d& from, const KxGePoint3d& to, const KxGePoint3d& location) {
  const bool isUpright = areLevel(from, to, directionOf(0)),
             isFlat = areLevel(from, to, directionOf(M_PI / 2));
  // If the points differ in one direction only, that one is measured wherever the line lies. The
  // location decides when they differ in both or in neither.
  if (isUpright != isFlat) return isUpright ? M_PI / 2 : 0;
  const KxGePoint3d a = kxdbWcs2Ucs(from), b = kxdbWcs2Ucs(to), at = kxdbWcs2Ucs(location);
  // How far a value lies beyond the span of two others, and 0 within it.
  const auto outside = [](double value, double one, double other) {
    return std::max({std::min(one, other) - value, value - std::max(one, other), 0.0});
  };
  // For points (0,0) and (10,4), a location at (5,9) is 0 outside in x and 5 in y, so it is
  // horizontal. At (13,2) it is 3 and 0, so it is upright. A tie is horizontal.
  return outside(at.x, a.x, b.x) > outside(at.y, a.y, b.y) ? M_PI / 2 : 0;
}

bool askSpan(KxGePoint3d& from, KxGePoint3d& to) {
  return askMeasuredPoint(L"Specify first extension line origin: ", from, PointOrder::First) &&
         askMeasuredPoint(L"Specify second extension line origin: ", to, PointOrder::Next, &from);
}

void linear() {
  KxGePoint3d from, to, location;
  if (!askSpan(from, to)) return;
  // Stays empty unless a keyword is given, and directionFor chooses then.
  std::optional<double> angle;
  const KxGePoint3d before = lastPoint();
  for (;;) {
    kxedInitGet(0, L"Horizontal Vertical Rotated");
    const int status = kxedGetPoint(
        &before, L"Specify dimension line location or [Horizontal/Vertical/Rotated]: ", location);
    if (status == RTNORM) break;
    if (status != RTKWORD) return;
    const std::wstring keyword = Host::current().prompts.lastInput;
    // Rotated starts with 0 as well, because the optional needs a value before kxedGetOrient can
    // write into it. After a keyword the location is asked again, so the last one counts.
    angle = keyword == L"Vertical" ? M_PI / 2 : 0;
    if (keyword == L"Rotated" &&
        kxedGetOrient(nullptr, L"Specify angle of dimension line: ", *angle) != RTNORM)
      return;
  }
  location = kxdbUcs2Wcs(location);
  attachMeasured({addLinear(from, to, location, angle.value_or(directionFor(from, to, location)))});
}

// A view from the front or from above doesn't show how deep points lie, which counts in a length in space.
void tellHiddenDepth(KxDbObjectId id) {
  const auto* dimension = liveObject<KxDbAlignedDimension>(id);
  const KxDbDimAssoc* association = dimension ? associationOf(*dimension) : nullptr;
  const KxDbViewport* viewport = association ? viewportOf(*association) : nullptr;
  // Only a dimension attached through a viewport is looked at, as only there a direction of view
  // is known.
  if (!viewport) return;
  const KxGeVector3d sight = viewport->viewDirection().normal();
  // This is 1 when the view runs along a world axis and smaller when it is slanted, about 0.58 for
  // (1,1,1). Slanted views get no message.
  const double straightest = std::max({std::abs(sight.x), std::abs(sight.y), std::abs(sight.z)});
  const KxGeVector3d span = dimension->xLine2Point() - dimension->xLine1Point();
  // Points 3 apart in the view and 4 in depth have a length in space of 5, although only 3 is
  // seen.
  const double depth = std::abs(span.dotProduct(dimension->normal()));
  if (straightest < 1 - KxGeContext::gTol.equalVector || depth <= KxGeContext::gTol.equalPoint) return;
  kxutPrintf(
      L"The points lie at different depths: %s is the length in space. DIMLINEAR measures what is seen.\n",
      dimension->measurementText());
}

void aligned() {
  KxGePoint3d from, to, location;
  if (!askSpan(from, to) || !askPoint(L"Specify dimension line location: ", location)) return;
  const KxDbObjectId id = addDimension<KxDbAlignedDimension>([&](KxDbAlignedDimension& dimension) {
    dimension.setXLine1Point(from);
    dimension.setXLine2Point(to);
    // The line runs parallel to the way between the points, so that the length in space is
    // measured.
    dimension.setDimLinePoint(onLine(to, levelWith(to, location), (to - from).normal()));
  });
  attachMeasured({{id, {from, to}}});
  // Comes after attachMeasured, because it looks for the association of the dimension with its
  // points.
  tellHiddenDepth(id);
}

// What a dimension leaves to those that go on from it.
struct LinearBefore {
  // Not owned: it points into the drawing and is used only within one round of goOn.
  const KxDbDimension* dimension;
  KxGePoint3d from, to, location;
  KxGeVector3d along;

  // Seen from where all of a baseline start, or from the other end where that lies on the line.
  KxGeVector3d away(double step) const {
    // A unit vector at a right angle to the dimension line, in the drawing plane.
    const KxGeVector3d across = planeNormal().crossProduct(along).normal();
    const double reach = (location - from).dotProduct(across), other = (location - to).dotProduct(across);
    // The step leads away from what is measured: with a reach of 10 and a step of 3 the next line
    // lies at 13, with -10 at -13. Within half a step of the first point its side isn't clear, so
    // the other point decides.
    return across * ((std::abs(reach) < step / 2 ? other : reach) < 0 ? -step : step);
  }
};

template <typename Dimension>
LinearBefore linearBefore(const Dimension& dimension, const KxGeVector3d& along) {
  return {&dimension, dimension.xLine1Point(), dimension.xLine2Point(), dimension.dimLinePoint(), along};
}

std::optional<LinearBefore> lastLinear() {
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  const auto* space = liveObject<KxDbBlockTableRecord>(drawing->currentSpaceId());
  const KxArray<KxDbHardOwnerId>& all = ObjectAccess::entities(*space);
  // Goes from the back, where the newest entities are, and stops at the first rotated or aligned
  // dimension.
  for (auto id = all.rbegin(); id != all.rend(); ++id) {
    if (const auto* rotated = liveObject<KxDbRotatedDimension>(*id)) {
      const KxGeVector3d inPlane{std::cos(rotated->rotation()), std::sin(rotated->rotation()), 0};
      // The way back from the stored rotation to a world direction, opposite to what addLinear
      // does.
      return linearBefore(*rotated, KxGeMatrix3d::planeToWorld(planeNormal()) * inPlane);
    }
    // An aligned dimension is taken along its measured points instead of by a rotation.
    if (const auto* aligned = liveObject<KxDbAlignedDimension>(*id))
      return linearBefore(*aligned, (aligned->xLine2Point() - aligned->xLine1Point()).normal());
  }
  kxutComplain(L"There is no linear dimension to go on from.\n");
  return std::nullopt;
}

// Each one starts where the last one did, or where it ended.
void goOn(bool fromBaseline) {
  constexpr double kLines = 1.5;  // between dimension lines
  PointOrder order = PointOrder::First;
  // The dimension drawn in one round is the last one in the next. A baseline thus keeps its start
  // and moves outwards step by step, while a chain moves on from end to end.
  while (const std::optional<LinearBefore> last = lastLinear()) {
    const KxGePoint3d from = fromBaseline ? last->from : last->to;
    // Grows with the text, so that lines don't run into it: a text height of 2.5 at a scale of 1
    // gives 3.75.
    const double step = kLines * last->dimension->dimtxt() * drawnScale(*last->dimension);
    const KxGePoint3d location = fromBaseline ? last->location + last->away(step) : last->location;
    KxGePoint3d to;
    if (!askMeasuredPoint(L"Specify second extension line origin: ", to, order, &from)) return;
    order = PointOrder::Next;
    // addLinear wants an angle in the user's system, so the world direction is turned back first.
    const KxGeVector3d inUcs = kxdbWcs2Ucs(last->along);
    attachMeasured({addLinear(from, to, location, std::atan2(inUcs.y, inUcs.x), last->dimension)});
  }
}
void baseline() { goOn(true); }
void continued() { goOn(false); }

// Corners and ends, or the centre of what is round all the way.
std::vector<KxGePoint3d> measuredPoints(const KxDbCurve& curve) {
  const KxArray<KxDbCurvePiece> pieces = curve.pieces();
  // Curves without pieces, or with an endless first one, have no ends to measure.
  if (pieces.isEmpty() || !pieces[0].isFinite()) return {};
  if (!pieces[0].isStraight() && pieces.length() == 1 && curve.isClosed()) return {pieces[0].origin};
  std::vector<KxGePoint3d> points{pieces[0].pointAt(pieces[0].start)};
  // The pieces of a spline don't meet in corners, so only its start and its end count. Other
  // curves give the start and the end of each piece: three pieces make four points.
  const bool hasCorners = !curve.isKindOf(KxDbSpline::desc());
  for (const KxDbCurvePiece& piece : pieces)
    if (hasCorners || &piece == &pieces.last()) points.push_back(piece.pointAt(piece.end));
  return points;
}

// The corners of the area in which points lie.
std::pair<KxGePoint3d, KxGePoint3d> areaOf(const std::vector<KxGePoint3d>& points) {
  // There must be at least one point. The extent is taken along the user's axes, as directionFor
  // compares along them too.
  KxGePoint3d least = kxdbWcs2Ucs(points.front()), most = least;
  for (const KxGePoint3d& point : points) {
    const KxGePoint3d at = kxdbWcs2Ucs(point);
    // Both corners get the same z, so that they differ only in x and y.
    least = {std::min(least.x, at.x), std::min(least.y, at.y), at.z};
    most = {std::max(most.x, at.x), std::max(most.y, at.y), at.z};
  }
  return {kxdbUcs2Wcs(least), kxdbUcs2Wcs(most)};
}

void tellNothingBetween() { kxutPrintf(L"There are no two points to measure between.\n"); }

// One dimension beside the other, from each place of what is chosen to the next. Of several points at one
// place it measures the one that lies closest to the dimension line.
void quick() {
  std::vector<KxGePoint3d> points;
  for (const KxDbObjectId& id : Host::current().selection.ask())
    if (const auto* curve = liveObject<KxDbCurve>(id); curve && !curve->isKindOf(KxDbLeader::desc()))
      for (const KxGePoint3d& point : measuredPoints(*curve)) points.push_back(point);
  if (points.size() < 2) return tellNothingBetween();
  KxGePoint3d location;
  if (!askPoint(L"Specify dimension line position: ", location)) return;
  const auto [least, most] = areaOf(points);
  // The whole area gives one direction, so that the dimensions of the row lie on one line.
  const double angle = directionFor(least, most, location);
  const KxGeVector3d along = directionOf(angle);
  const auto place = [&](const KxGePoint3d& point) { return point.asVector().dotProduct(along); };
  const auto away = [&](const KxGePoint3d& point) {
    return onLine(point, location, along).distanceTo(point);
  };
  // Sorted along the dimension line, so that points at one place come together and each dimension
  // reaches to the next place.
  std::sort(points.begin(), points.end(), [&](const auto& a, const auto& b) { return place(a) < place(b); });
  std::vector<KxGePoint3d> measured;
  // For places 0, 0 and 5, where the first two lie 4 and 2 from the line, the second replaces the
  // first, and one dimension from 0 to 5 remains.
  for (const KxGePoint3d& point : points)
    if (measured.empty() || !areLevel(measured.back(), point, along))
      measured.push_back(point);
    else if (away(point) < away(measured.back()))
      measured.back() = point;
  // Tested again, because points that were apart may have fallen together in this direction.
  if (measured.size() < 2) return tellNothingBetween();
  std::vector<Measured> drawn;
  // Four places give three dimensions. They are all drawn before any is attached.
  for (std::size_t i = 1; i < measured.size(); ++i)
    drawn.push_back(addLinear(measured[i - 1], measured[i], location, angle));
  attachMeasured(drawn);
}

void ordinate() {
  KxGePoint3d feature, end;
  if (!askMeasuredPoint(L"Specify feature location: ", feature, PointOrder::First) ||
      !askPoint(L"Specify leader endpoint: ", end))
    return;
  // In the user's system, because the choice of the coordinate below depends on its axes.
  const KxGeVector3d way = kxdbWcs2Ucs(end - feature);
  const KxDbObjectId id = addDimension<KxDbOrdinateDimension>([&](KxDbOrdinateDimension& dimension) {
    // Coordinates count from the origin of the user's system as it is now.
    dimension.setOrigin(kxdbUcs2Wcs(KxGePoint3d()));
    dimension.setDefiningPoint(feature);
    dimension.setLeaderEndPoint(levelWith(feature, end));
    // A leader that runs more up than sideways shows x, otherwise y: (2,9) gives x and (9,2) gives
    // y.
    dimension.setUsingXAxis(std::abs(way.y) > std::abs(way.x));
    dimension.setRotation(angleInPlane(directionOf(0), planeNormal()));
  });
  attachMeasured({{id, {feature}}}, 1);
  // The origin goes separately, since attachMeasured was given the feature only.
  attachOrigin(id);
}

}  // namespace

void addDimensionCommands(Commands& commands) {
  addOwnCommands(commands, {{L"DIMLINEAR", linear},
                            {L"DIMALIGNED", aligned},
                            {L"DIMORDINATE", ordinate},
                            {L"DIMBASELINE", baseline},
                            {L"DIMCONTINUE", continued},
                            {L"QDIM", quick}});
  // Round dimensions, editing and leaders add their commands here too, so that one call to this
  // function brings them in.
  addRoundDimensionCommands(commands);
  addDimensionEditing(commands);
  addLeaderCommands(commands);
}
