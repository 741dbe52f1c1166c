/*
 * Converts both ways between curves stored in a drawing and free geometric curves. Towards
 * geometry, a curve is broken into pieces, and each piece becomes a line, a circular arc or an
 * elliptical arc; a polyline becomes a chain of them. Towards the drawing, the kind of the curve
 * picks the entity, and a chain becomes a flat polyline with bulges. A null result means that the
 * curve has no counterpart here, so callers must test for it.
 */
#include "host/kxdb/curves/nearness.h"
#include "host/kxdb/curves/round_piece.h"
#include "host/kxdb/entities/facing.h"
#include "kxdb/arc.h"
#include "kxdb/ellipse.h"
#include "kxdb/ge_curves.h"
#include "kxdb/polyline.h"

// Between the curves of a drawing and their geometry.

namespace {

std::unique_ptr<KxGeSimpleCurve3d> simpleCurve(const KxDbCurvePiece& piece, bool isCircle) {
  if (piece.isStraight())
    return std::make_unique<KxGeLineSeg3d>(piece.pointAt(piece.start), piece.pointAt(piece.end));
  if (isCircle) return std::make_unique<KxGeCircArc3d>(piece);
  return std::make_unique<KxGeEllipArc3d>(piece);
}

std::unique_ptr<KxDbCurve> arcOf(const KxDbCurvePiece& piece) {
  const KxGeVector3d normal = piece.u.crossProduct(piece.v).normal();
  // The parameter of such a piece is an angle, so its range is the sweep. The small allowance lets
  // a full turn that lost a little to rounding still become a circle.
  if (piece.end - piece.start >= kFullTurn - 1e-10) {
    auto circle = std::make_unique<KxDbCircle>();
    circle->setCenter(piece.origin);
    circle->setRadius(piece.u.length());
    circle->setNormal(normal);
    return circle;
  }
  auto arc = std::make_unique<KxDbArc>();
  const double start = angleInPlane(piece.pointAt(piece.start) - piece.origin, normal);
  arc->setCenter(piece.origin);
  arc->setRadius(piece.u.length());
  arc->setNormal(normal);
  arc->setStartAngle(start < 0 ? start + kFullTurn : start);
  // The sweep may run past a full turn: a start at 270 degrees with a sweep of 180 gives 450,
  // stored as 90.
  arc->setEndAngle(std::fmod(arc->startAngle() + piece.end - piece.start, kFullTurn));
  return arc;
}

// Of the plane in which the curves lie; that of the user's floor for a single line where that is possible.
KxGeVector3d normalOf(const KxGeCompositeCurve3d& composite) {
  KxGeVector3d along, normal;
  for (const auto& curve : composite.curves()) {
    const KxDbCurvePiece& piece = curve->piece();
    // Parallel lines give a zero product, so the search goes on until a line turns away from the
    // first one or a round piece comes. The sign doesn't matter yet, as the last step turns the
    // normal upwards.
    if (normal.isZeroLength()) normal = (piece.isStraight() ? along : piece.v).crossProduct(piece.u);
    if (along.isZeroLength() && piece.isStraight()) along = piece.u;
  }
  // This is the part of the z axis at right angles to the line: (1, 0, 0) gives (0, 0, 1). A
  // vertical line gives zero and is left to the next step.
  if (normal.isZeroLength()) normal = along.crossProduct(KxGeVector3d::kZAxis.crossProduct(along));
  if (normal.isZeroLength()) normal = along.isZeroLength() ? KxGeVector3d::kZAxis : along.perpVector();
  return normal.normal() * (normal.z < 0 ? -1 : 1);
}

std::unique_ptr<KxDbCurve> polylineOf(const KxGeCompositeCurve3d& composite) {
  const KxGeVector3d normal = normalOf(composite);
  const KxGeMatrix3d toPlane = KxGeMatrix3d::planeToWorld(normal).inverse();
  KxArray<KxDbPolylineVertex> vertices;
  const double height = (toPlane * composite.startPoint()).z;
  // Adds a vertex in plane coordinates and tells whether the point lies at the common height. A
  // single point off the plane makes the whole conversion fail, since a polyline has one
  // elevation.
  const auto append = [&](const KxGePoint3d& point, double bulge) {
    const KxGePoint3d flat = toPlane * point;
    vertices.append({{flat.x, flat.y}, bulge});
    return std::abs(flat.z - height) <= nearness(point);
  };
  for (const auto& curve : composite.curves()) {
    const KxDbCurvePiece& piece = curve->piece();
    const bool isWithClock = !piece.isStraight() && piece.u.crossProduct(piece.v).dotProduct(normal) < 0;
    // A bulge is the tangent of a quarter of the sweep, so half a circle gives tan(45 degrees) =
    // 1. It is negative where the piece turns clockwise as seen against the normal.
    const double bulge = piece.isStraight() ? 0 : std::tan((piece.end - piece.start) / 4);
    if (!append(piece.pointAt(piece.start), isWithClock ? -bulge : bulge)) return nullptr;
  }
  const bool isClosed = vertices.length() > 1 && composite.isClosed();
  // A closed polyline returns to its first vertex by itself, so the end point is added just to an
  // open one.
  if (!isClosed && !append(composite.endPoint(), 0)) return nullptr;
  auto polyline = std::make_unique<KxDbPolyline>();
  polyline->setNormal(normal);
  polyline->setElevation(height);
  polyline->setVertices(vertices);
  polyline->setClosed(isClosed);
  return polyline;
}

}  // namespace

std::unique_ptr<KxGeCurve3d> kxdbGeCurveOf(const KxDbCurve& curve) {
  const auto isA = [&](const KxRxClass* kind) { return curve.isKindOf(kind); };
  const KxArray<KxDbCurvePiece> pieces = curve.pieces();
  // Endless curves stop here, before any end point is computed from an infinite parameter.
  for (const KxDbCurvePiece& piece : pieces)
    if (!piece.isFinite()) return nullptr;
  if (pieces.isEmpty()) return nullptr;
  if (isA(KxDbPolyline::desc())) {
    KxGeCompositeCurve3d::Curves curves;
    // The round segments of a polyline are circular by the way bulges work, hence the fixed true.
    for (const KxDbCurvePiece& piece : pieces) curves.push_back(simpleCurve(piece, true));
    return std::make_unique<KxGeCompositeCurve3d>(std::move(curves));
  }
  const bool isCircle = isA(KxDbCircle::desc()) || isA(KxDbArc::desc());
  if (!isCircle && !isA(KxDbLine::desc()) && !isA(KxDbEllipse::desc())) return nullptr;
  return simpleCurve(pieces[0], isCircle);
}

std::unique_ptr<KxDbCurve> KxDbCurve::createFromKxGeCurve(const KxGeCurve3d& curve) {
  switch (curve.kind()) {
    case KxGeEntity3d::kLineSeg: {
      auto line = std::make_unique<KxDbLine>();
      line->setStartPoint(curve.startPoint());
      line->setEndPoint(curve.endPoint());
      return line;
    }
    case KxGeEntity3d::kCircArc:
      return arcOf(static_cast<const KxGeCircArc3d&>(curve).piece());
    case KxGeEntity3d::kEllipArc: {
      auto ellipse = std::make_unique<KxDbEllipse>();
      if (ellipse->setShape(static_cast<const KxGeEllipArc3d&>(curve).piece()) != Kstx::eOk) return nullptr;
      return ellipse;
    }
    case KxGeEntity3d::kComposite:
      return polylineOf(static_cast<const KxGeCompositeCurve3d&>(curve));
    default:
      return nullptr;
  }
}
