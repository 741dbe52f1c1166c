#include "host/commands/dimension_commands.h"
#include "host/commands/dimension_input.h"
#include "host/commands/own_commands.h"
#include "host/commands/picked_curve.h"
#include "host/host.h"
#include "host/kxcore/prompts.h"
#include "kxcore/print.h"
#include "kxdb/angular_dimensions.h"
#include "kxdb/round_dimensions.h"

namespace {

// An arc or a circle, and a place for the dimension; its centre is the second point of an association.
template <typename Dimension, typename SetUp>
void measureRound(SetUp setUp) {
  const auto picked = pickCurve(L"Select arc or circle: ");
  const std::optional<RoundShape> shape = picked ? roundShape(*picked->curve) : std::nullopt;
  if (picked && !shape) kxutComplain(L"The object is no arc and no circle.\n");
  KxGePoint3d location;
  if (!shape || !askPoint(L"Specify dimension line location: ", location)) return;
  const KxGeVector3d way = levelWith(shape->center, location, shape->normal) - shape->center;
  const KxGeVector3d out = (way.isZeroLength() ? shape->normal.perpVector() : way.normal()) * shape->radius;
  const KxDbObjectId id = addDimension<Dimension>([&](Dimension& dimension) {
    setUp(dimension, *shape, out);
    dimension.setExtArcStartAngle(shape->startAngle);
    dimension.setExtArcEndAngle(shape->endAngle);
  });
  follow(id, 1, snapTo(picked->path, KxDb::kOsModeCen, shape->center));
}

void radius() {
  measureRound<KxDbRadialDimension>(
      [](KxDbRadialDimension& dimension, const RoundShape& shape, const KxGeVector3d& out) {
        dimension.setCenter(shape.center);
        dimension.setChordPoint(shape.center + out);
      });
}

void diameter() {
  measureRound<KxDbDiametricDimension>(
      [](KxDbDiametricDimension& dimension, const RoundShape& shape, const KxGeVector3d& out) {
        dimension.setChordPoint(shape.center + out);
        dimension.setFarChordPoint(shape.center - out);
      });
}

void jogged() {
  KxGePoint3d shownCenter, jog;
  if (!askPoint(L"Specify center location override: ", shownCenter) ||
      !askPoint(L"Specify jog location: ", jog))
    return;
  measureRound<KxDbRadialDimensionLarge>(
      [&](KxDbRadialDimensionLarge& dimension, const RoundShape& shape, const KxGeVector3d& out) {
        dimension.setCenter(shape.center);
        dimension.setChordPoint(shape.center + out);
        dimension.setOverrideCenter(levelWith(shape.center, shownCenter, shape.normal));
        dimension.setJogPoint(levelWith(shape.center, jog, shape.normal));
      });
}

struct AttachedEnd {
  KxGePoint3d point;
  KxDbOsnapPointRef reference;
};
AttachedEnd endOf(const PickedCurve& picked, KxDb::OsnapMode mode) {
  KxGePoint3d point;
  const bool isStart = mode == KxDb::kOsModeStart;
  isStart ? picked.curve->getStartPoint(point) : picked.curve->getEndPoint(point);
  return {point, snapTo(picked.path,
                        picked.isReversed ? (isStart ? KxDb::kOsModeEnd : KxDb::kOsModeStart) : mode, point)};
}

void attachEnds(KxDbObjectId id, int first, const AttachedEnd& start, const AttachedEnd& end) {
  follow(id, first, start.reference);
  follow(id, first + 1, end.reference);
}

// Three of its points follow the arc.
template <typename Dimension>
void measureArc(const PickedCurve& arc, const RoundShape& shape) {
  KxGePoint3d location;
  if (!askPoint(L"Specify dimension arc location: ", location)) return;
  const AttachedEnd start = endOf(arc, KxDb::kOsModeStart), end = endOf(arc, KxDb::kOsModeEnd);
  const KxDbObjectId id = addDimension<Dimension>([&](Dimension& dimension) {
    dimension.setXLine1Point(start.point);
    dimension.setXLine2Point(end.point);
    dimension.setCenterPoint(shape.center);
    dimension.setArcPoint(levelWith(shape.center, location, shape.normal));
    if constexpr (std::is_same_v<Dimension, KxDbArcDimension>) {
      dimension.setLeader1Point(start.point);
      dimension.setLeader2Point(end.point);
    }
  });
  attachEnds(id, 0, start, end);
  follow(id, 2, snapTo(arc.path, KxDb::kOsModeCen, shape.center));
}

void arcLength() {
  const auto picked = pickCurve(L"Select arc or polyline arc segment: ");
  const std::optional<RoundShape> shape = picked ? roundShape(*picked->curve) : std::nullopt;
  if (shape && !picked->curve->isClosed())
    measureArc<KxDbArcDimension>(*picked, *shape);
  else if (picked)
    kxutComplain(L"The object is no arc.\n");
}

void angleAtVertex() {
  KxGePoint3d vertex, first, second, location;
  if (!askMeasuredPoint(L"Specify angle vertex: ", vertex) ||
      !askMeasuredPoint(L"Specify first angle endpoint: ", first) ||
      !askMeasuredPoint(L"Specify second angle endpoint: ", second) ||
      !askPoint(L"Specify dimension arc line location: ", location))
    return;
  const KxDbObjectId id =
      addDimension<KxDb3PointAngularDimension>([&](KxDb3PointAngularDimension& dimension) {
        dimension.setXLine1Point(first);
        dimension.setXLine2Point(second);
        dimension.setCenterPoint(vertex);
        dimension.setArcPoint(levelWith(vertex, location));
      });
  attachMeasured(id, {first, second, vertex});
}

void angleOfLines(const PickedCurve& one) {
  const auto other = pickCurve(L"Select second line: ");
  KxGePoint3d location;
  if (!other) return;
  if (!one.curve->isKindOf(KxDbLine::desc()) || !other->curve->isKindOf(KxDbLine::desc())) {
    kxutComplain(L"The object is no line.\n");
    return;
  }
  if (!askPoint(L"Specify dimension arc line location: ", location)) return;
  const AttachedEnd ends[] = {endOf(one, KxDb::kOsModeStart), endOf(one, KxDb::kOsModeEnd),
                              endOf(*other, KxDb::kOsModeStart), endOf(*other, KxDb::kOsModeEnd)};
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
  const auto picked = pickCurve(L"Select arc or line, or press Enter for a vertex: ");
  const std::optional<RoundShape> shape = picked ? roundShape(*picked->curve) : std::nullopt;
  if (shape && !picked->curve->isClosed())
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
