/*
 * Finds the points of an entity that can be snapped to in a given mode. getOsnapPoints first asks
 * placeOf for the single place of points, texts, shapes and block references, then splits a curve
 * into pieces and lets addOfPiece choose by mode. Quadrants, feet and touching points are worked
 * out on the full line or circle, so they pass through addIfOn, which drops those off the piece.
 */
#include "host/kxdb/curves/geometry_of.h"
#include "host/kxdb/curves/nearness.h"
#include "kxdb/block_reference.h"
#include "kxdb/mtext.h"
#include "kxdb/other_curves.h"
#include "kxdb/point.h"
#include "kxdb/subentity.h"
#include "kxdb/text.h"

namespace {

using Points = KxArray<KxGePoint3d>;

// Compares with everything in the array, also with what the caller had in it, so that pieces
// sharing an end give it once.
void add(const KxGePoint3d& point, Points& points) {
  for (const KxGePoint3d& known : points)
    if (isNear(known, point)) return;
  points.append(point);
}

void addIfOn(const KxDbCurvePiece& piece, const KxGePoint3d& point, Points& points) {
  if (isOn(piece, point)) add(point, points);
}

void addQuadrants(const KxDbCurvePiece& piece, Points& points) {
  for (const KxGeVector3d& way : {piece.u, piece.v, -piece.u, -piece.v})
    addIfOn(piece, piece.origin + way, points);
}

// The feet of perpendiculars. On a line along x through the origin, (3,4) gives (3,0). For an arc
// the point is first flattened into its plane; the nearest and the farthest point of the circle
// both qualify.
void addFeet(const KxDbCurvePiece& piece, const KxGePoint3d& from, Points& points) {
  if (piece.isStraight()) {
    const KxGeVector3d along = piece.u.normal();
    addIfOn(piece, piece.origin + along * (from - piece.origin).dotProduct(along), points);
    return;
  }
  const KxGeVector3d up = piece.u.crossProduct(piece.v).normal(), away = from - piece.origin;
  const KxGeVector3d out = (away - up * away.dotProduct(up)).normal() * piece.u.length();
  for (const KxGeVector3d& way : {out, -out}) addIfOn(piece, piece.origin + way, points);
}

void addTouches(const KxDbCurvePiece& piece, const KxGePoint3d& from, Points& points) {
  const KxGeVector3d away = from - piece.origin;
  const double radius = piece.u.length(), distance = away.length();
  // From inside the circle there is no tangent, and acos would get a ratio above 1.
  if (piece.isStraight() || distance < radius) return;
  const KxGeVector3d out = away.normal() * radius, up = piece.u.crossProduct(piece.v);
  // The radius to a touching point is square to the tangent, so the cosine of its angle from the
  // line between centre and point is radius / distance: 1 and 2 give 60 degrees to either side.
  for (const double side : {-1, 1})
    addIfOn(piece, piece.origin + out.rotateBy(side * std::acos(radius / distance), up), points);
}

void addOfPiece(const KxDbCurvePiece& piece, KxDb::OsnapMode mode, const KxGePoint3d& pick,
                const KxGePoint3d& last, Points& points) {
  // A full circle starts and ends at the same spot, which counts neither as an end nor as giving a
  // middle.
  const bool isWhole = !piece.isStraight() && isNear(piece.pointAt(piece.start), piece.pointAt(piece.end));
  switch (mode) {
    case KxDb::kOsModeEnd:
    case KxDb::kOsModeStart:
      // A line may run on without end, so each end is tested by itself.
      for (const double end : {piece.start, piece.end})
        if (std::isfinite(end) && !isWhole) add(piece.pointAt(end), points);
      return;
    case KxDb::kOsModeMid:
      if (piece.isFinite() && !isWhole) add(piece.pointAt((piece.start + piece.end) / 2), points);
      return;
    case KxDb::kOsModeCen:
      if (!piece.isStraight()) add(piece.origin, points);
      return;
    case KxDb::kOsModeQuad:
      if (!piece.isStraight()) addQuadrants(piece, points);
      return;
    case KxDb::kOsModePerp:
      return addFeet(piece, last, points);
    case KxDb::kOsModeTan:
      return addTouches(piece, last, points);
    case KxDb::kOsModeNear:
      return add(piece.pointAt(piece.paramNear(pick)), points);
    default:
      return;
  }
}

// Where an entity that is no curve lies.
std::optional<KxGePoint3d> placeOf(const KxDbEntity& entity, KxDb::OsnapMode mode) {
  const bool isNode = mode == KxDb::kOsModeNode, isInsertion = mode == KxDb::kOsModeIns;
  if (isNode && entity.isKindOf(KxDbPoint::desc())) return static_cast<const KxDbPoint&>(entity).position();
  if (!isNode && !isInsertion) return std::nullopt;
  if (entity.isKindOf(KxDbText::desc())) return static_cast<const KxDbText&>(entity).position();
  if (entity.isKindOf(KxDbMText::desc())) return static_cast<const KxDbMText&>(entity).location();
  // Texts answer to both modes, shapes and block references only to insertion.
  if (isNode) return std::nullopt;
  if (entity.isKindOf(KxDbShape::desc())) return static_cast<const KxDbShape&>(entity).position();
  if (entity.isKindOf(KxDbBlockReference::desc()))
    return static_cast<const KxDbBlockReference&>(entity).position();
  return std::nullopt;
}

}  // namespace

Kstx::ErrorStatus KxDbEntity::getOsnapPoints(KxDb::OsnapMode mode, int marker, const KxGePoint3d& pickPoint,
                                             const KxGePoint3d& lastPoint, const KxGeMatrix3d&,
                                             KxArray<KxGePoint3d>& points) const {
  if (const auto place = placeOf(*this, mode)) points.append(*place);
  if (!isKindOf(KxDbCurve::desc())) return Kstx::eOk;
  const KxArray<KxDbCurvePiece> all = static_cast<const KxDbCurve&>(*this).pieces();
  // Markers count pieces from 1. With zero, a number out of range or a curve of one piece, all
  // pieces are searched.
  const bool isPart = marker > 0 && marker <= all.length() && all.length() > 1;
  for (int i = 0; i < all.length(); ++i)
    if (!isPart || i == marker - 1) addOfPiece(all[i], mode, pickPoint, lastPoint, points);
  return Kstx::eOk;
}
