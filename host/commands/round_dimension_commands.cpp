/*
 * Commands that measure arcs, circles and angles. Each one picks a curve or asks for points, fills
 * a new dimension inside a callback given to addDimension, and then ties the points of that
 * dimension to the drawing with follow or attachMeasured. The radius, diameter and jogged commands
 * share measureRound, which works out one vector from the centre to the curve and leaves the rest
 * to a setUp callback. Arc length and the angle of an arc share measureArc. The numbers given to
 * follow count the points of an association from 0, so they have to fit the kind of dimension
 * made.
 */
#include "host/commands/dimension_commands.h"
#include "host/commands/dimension_input.h"
#include "host/commands/own_commands.h"
#include "host/commands/picked_curve.h"
#include "host/host.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/prompts.h"
#include "kxbase/lines.h"
#include "kxdb/angular_dimensions.h"
#include "kxdb/round_dimensions.h"

namespace {

bool isRound(const KxDbCurve& curve) { return roundShape(curve).has_value(); }
// A closed curve has no two ends to measure between, so a full circle is round but no arc.
bool isArc(const KxDbCurve& curve) { return isRound(curve) && !curve.isClosed(); }
bool isLine(const KxDbCurve& curve) { return curve.isKindOf(KxDbLine::desc()); }

struct PickedRound {
  PickedCurve curve;
  RoundShape shape;
};
// The shape is worked out from the picked curve again, whatever the filter let through, so a
// result that has a value also has a shape. A pick that gives nothing ends without a complaint.
std::optional<PickedRound> askRound() {
  auto picked = pickCurve(L"Select arc or circle: ", isRound);
  const std::optional<RoundShape> shape = picked ? roundShape(*picked->curve) : std::nullopt;
  if (shape) return PickedRound{std::move(*picked), *shape};
  if (picked) kxutComplain(L"The object is no arc and no circle.\n");
  return std::nullopt;
}

// The text stands where the user wants the dimension. The centre is the second point of an association.
template <typename Dimension, typename SetUp>
void measureRound(const PickedRound& round, const KxGePoint3d& location, SetUp setUp) {
  const RoundShape& shape = round.shape;
  // The user may point at something off the plane of the curve, so the point is first brought
  // level with the centre along the curve's normal.
  const KxGePoint3d text = levelWith(shape.center, location, shape.normal);
  const KxGeVector3d way = text - shape.center;
  // Leads from the centre to the curve on the side of the text. With radius 5 and the text at (6,
  // 8, 0) from the centre, the direction is (0.6, 0.8, 0) and out is (3, 4, 0). A text right on
  // the centre gives no direction, so one at right angles to the normal stands in.
  const KxGeVector3d out = (way.isZeroLength() ? shape.normal.perpVector() : way.normal()) * shape.radius;
  const KxDbObjectId id = addDimension<Dimension>([&](Dimension& dimension) {
    setUp(dimension, shape, out);
    dimension.setExtArcStartAngle(shape.startAngle);
    dimension.setExtArcEndAngle(shape.endAngle);
    dimension.setTextPosition(text);
  });
  follow(id, 1, snapTo(round.curve.path, KxDb::kOsModeCen, shape.center));
}

// Asks for the curve and then for the place. Nothing is made until both are there, so a cancel at
// either question leaves the drawing as it was.
template <typename Dimension, typename SetUp>
void measureRound(SetUp setUp) {
  KxGePoint3d location;
  if (const auto round = askRound(); round && askPoint(L"Specify dimension line location: ", location))
    measureRound<Dimension>(*round, location, setUp);
}

void radius() {
  measureRound<KxDbRadialDimension>(
      [](KxDbRadialDimension& dimension, const RoundShape& shape, const KxGeVector3d& out) {
        dimension.setCenter(shape.center);
        dimension.setChordPoint(shape.center + out);
      });
}

// The two chord points lie on opposite sides of the centre: with out as (3, 4, 0) they are (3, 4,
// 0) and (-3, -4, 0) from it, 10 apart for a radius of 5.
void diameter() {
  measureRound<KxDbDiametricDimension>(
      [](KxDbDiametricDimension& dimension, const RoundShape& shape, const KxGeVector3d& out) {
        dimension.setChordPoint(shape.center + out);
        dimension.setFarChordPoint(shape.center - out);
      });
}

void jogged() {
  const auto round = askRound();
  KxGePoint3d shownCenter, location, jog;
  // The tests stop at the first question without an answer, and the dimension is made after the
  // last one, so no half-filled one is left behind.
  if (!round || !askPoint(L"Specify center location override: ", shownCenter) ||
      !askPoint(L"Specify dimension line location: ", location) || !askPoint(L"Specify jog location: ", jog))
    return;
  measureRound<KxDbRadialDimensionLarge>(
      *round, location,
      [&](KxDbRadialDimensionLarge& dimension, const RoundShape& shape, const KxGeVector3d& out) {
        dimension.setCenter(shape.center);
        dimension.setChordPoint(shape.center + out);
        // The true centre stays the one that is measured from. The override and the jog come from
        // free picks, so they are levelled into the plane of the curve as the text is.
        dimension.setOverrideCenter(levelWith(shape.center, shownCenter, shape.normal));
        dimension.setJogPoint(levelWith(shape.center, jog, shape.normal));
      });
}

// An end of a curve twice over: where it is now, and the reference by which the dimension finds it
// again.
struct AttachedEnd {
  KxGePoint3d point;
  KxDbOsnapPointRef reference;
};
// The mode may be kOsModeStart or kOsModeEnd; anything but the start is read as the end.
AttachedEnd endOf(const PickedCurve& picked, KxDb::OsnapMode mode) {
  KxGePoint3d point;
  const bool isStart = mode == KxDb::kOsModeStart;
  isStart ? picked.curve->getStartPoint(point) : picked.curve->getEndPoint(point);
  // The point is read from picked.curve, but the reference goes to the object at the path. When
  // isReversed is set, the start of the one is the end of the other, so the mode is swapped while
  // the point stays.
  return {point, snapTo(picked.path,
                        picked.isReversed ? (isStart ? KxDb::kOsModeEnd : KxDb::kOsModeStart) : mode, point)};
}

// Takes two neighbouring places of the association, first and first + 1. Two lines therefore need
// calls with 0 and 2.
void attachEnds(KxDbObjectId id, int first, const AttachedEnd& start, const AttachedEnd& end) {
  follow(id, first, start.reference);
  follow(id, first + 1, end.reference);
}

// In the plane of the arc. Three of its points follow that.
template <typename Dimension>
void measureArc(const PickedCurve& arc, const RoundShape& shape) {
  KxGePoint3d location;
  if (!askPoint(L"Specify dimension arc location: ", location)) return;
  const AttachedEnd start = endOf(arc, KxDb::kOsModeStart), end = endOf(arc, KxDb::kOsModeEnd);
  // Parallel normals have a cross product of zero, and so do opposite ones. An arc that lies in
  // the user's plane but is seen from behind thus keeps the normal that the dimension already has.
  const bool isInUsersPlane = planeNormal().crossProduct(shape.normal).isZeroLength();
  const KxDbObjectId id = addDimension<Dimension>([&](Dimension& dimension) {
    if (!isInUsersPlane) dimension.setNormal(shape.normal);
    dimension.setXLine1Point(start.point);
    dimension.setXLine2Point(end.point);
    dimension.setCenterPoint(shape.center);
    dimension.setArcPoint(levelWith(shape.center, location, shape.normal));
    // The other dimension type drops this branch when the template is compiled, so it needs no
    // leader points of its own.
    if constexpr (std::is_same_v<Dimension, KxDbArcDimension>) {
      dimension.setLeader1Point(start.point);
      dimension.setLeader2Point(end.point);
    }
  });
  // The ends take places 0 and 1 and the centre place 2, the same order in which angleAtVertex
  // hands over its points.
  attachEnds(id, 0, start, end);
  follow(id, 2, snapTo(arc.path, KxDb::kOsModeCen, shape.center));
}

void arcLength() {
  const auto picked = pickCurve(L"Select arc or polyline arc segment: ", isArc);
  const std::optional<RoundShape> shape = picked ? roundShape(*picked->curve) : std::nullopt;
  // Having a shape isn't enough here, since a full circle has one too.
  if (shape && isArc(*picked->curve))
    measureArc<KxDbArcDimension>(*picked, *shape);
  else if (picked)
    kxutComplain(L"The object is no arc.\n");
}

void angleAtVertex() {
  KxGePoint3d vertex, first, second, location;
  // The vertex comes first because both endpoints are asked for with it as their base point.
  if (!askMeasuredPoint(L"Specify angle vertex: ", vertex, PointOrder::First) ||
      !askMeasuredPoint(L"Specify first angle endpoint: ", first, PointOrder::Next, &vertex) ||
      !askMeasuredPoint(L"Specify second angle endpoint: ", second, PointOrder::Next, &vertex) ||
      !askPoint(L"Specify dimension arc line location: ", location))
    return;
  const KxDbObjectId id =
      addDimension<KxDb3PointAngularDimension>([&](KxDb3PointAngularDimension& dimension) {
        dimension.setXLine1Point(first);
        dimension.setXLine2Point(second);
        dimension.setCenterPoint(vertex);
        dimension.setArcPoint(levelWith(vertex, location));
      });
  attachMeasured({{id, {first, second, vertex}}});
}

// The first curve comes from a pick that also allowed arcs, so both curves are tested here before
// their ends are used as those of lines.
void angleOfLines(const PickedCurve& one) {
  const auto other = pickCurve(L"Select second line: ", isLine);
  KxGePoint3d location;
  if (!other) return;
  if (!isLine(*one.curve) || !isLine(*other->curve)) {
    kxutComplain(L"The object is no line.\n");
    return;
  }
  const AttachedEnd ends[] = {endOf(one, KxDb::kOsModeStart), endOf(one, KxDb::kOsModeEnd),
                              endOf(*other, KxDb::kOsModeStart), endOf(*other, KxDb::kOsModeEnd)};
  // Lines at different heights miss each other in space though they cross in plan. With one at
  // height 0 and the other at 5, all four ends are brought to the level of the first before the
  // crossing is looked for. The dimension itself gets the ends as they are.
  const auto laid = [&](const AttachedEnd& from, const AttachedEnd& to) {
    return KxGeLine3d::through(levelWith(ends[0].point, from.point), levelWith(ends[0].point, to.point));
  };
  KxGePoint3d meeting;
  if (!laid(ends[0], ends[1]).intersectWith(laid(ends[2], ends[3]), meeting)) {
    kxutComplain(L"The lines don't meet in the XY plane.\n");
    return;
  }
  if (!askPoint(L"Specify dimension arc line location: ", location)) return;
  const KxDbObjectId id = addDimension<KxDb2LineAngularDimension>([&](KxDb2LineAngularDimension& dimension) {
    dimension.setXLine1Start(ends[0].point);
    dimension.setXLine1End(ends[1].point);
    dimension.setXLine2Start(ends[2].point);
    dimension.setXLine2End(ends[3].point);
    dimension.setArcPoint(levelWith(ends[0].point, location));
  });
  attachEnds(id, 0, ends[0], ends[1]);
  attachEnds(id, 2, ends[2], ends[3]);
}

void angular() {
  const auto picked = pickCurve(L"Select arc or line, or press Enter for a vertex: ",
                                [](const KxDbCurve& curve) { return isArc(curve) || isLine(curve); });
  const std::optional<RoundShape> shape = picked ? roundShape(*picked->curve) : std::nullopt;
  // The order matters: an arc is measured by itself, and what is left goes to angleOfLines, which
  // refuses all but lines. With no pick, RTNONE tells Enter from a cancel, and it has to be read
  // before another prompt is given.
  if (shape && isArc(*picked->curve))
    measureArc<KxDb3PointAngularDimension>(*picked, *shape);
  else if (picked)
    angleOfLines(*picked);
  else if (Host::current().prompts.lastStatus == RTNONE)
    angleAtVertex();
}

}  // namespace

void addRoundDimensionCommands(Commands& commands) {
  addOwnCommands(commands, {{L"DIMRADIUS", radius},
                            {L"DIMDIAMETER", diameter},
                            {L"DIMANGULAR", angular},
                            {L"DIMARC", arcLength},
                            {L"DIMJOGGED", jogged}});
}
