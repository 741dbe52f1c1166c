/*
 * Turns the measured points of a dimension into entities that can be shown. The sizes are scaled
 * once, at construction, and with the normal they shape what is added later, so callers pass only
 * points and directions. Lines, arcs and arrows go to one list in the order of the calls, while
 * the text leaves just a position and a direction.
 */
#include "host/kxdb/dimensions/parts.h"

#include "host/kxdb/dimensions/style.h"
#include "host/kxdb/entities/facing.h"
#include "kxdb/arc.h"
#include "kxdb/solid.h"

DimensionSizes::DimensionSizes(const KxDbDimension& dimension) {
  const double scale = drawnScale(dimension);
  text = dimension.dimtxt() * scale;
  arrow = dimension.dimasz() * scale;
  offset = dimension.dimexo() * scale;
  extension = dimension.dimexe() * scale;
}

void DimensionParts::addLine(const KxGePoint3d& from, const KxGePoint3d& to) {
  auto line = std::make_unique<KxDbLine>();
  line->setStartPoint(from);
  line->setEndPoint(to);
  entities.push_back(std::move(line));
}

void DimensionParts::addArc(const KxGePoint3d& center, const KxGeVector3d& from, double angle) {
  auto arc = std::make_unique<KxDbArc>();
  arc->setCenter(center);
  arc->setRadius(from.length());
  arc->setNormal(normal);
  arc->setStartAngle(angleInPlane(from, normal));
  arc->setEndAngle(arc->startAngle() + angle);
  entities.push_back(std::move(arc));
}

void DimensionParts::addArrow(const KxGePoint3d& tip, const KxGeVector3d& pointing) {
  // The back is as wide as a third of the length: size 3 gives an arrow 3 long with corners 0.5 to
  // either side, as long as the normal is a unit vector across the pointing direction.
  const KxGeVector3d back = -pointing.normal() * sizes.arrow, aside = normal.crossProduct(back) * (1.0 / 6);
  auto arrow = std::make_unique<KxDbSolid>();
  arrow->setPoints({tip, tip + back + aside, tip + back - aside});
  entities.push_back(std::move(arrow));
}

void DimensionParts::addExtensionLine(const KxGePoint3d& measured, const KxGePoint3d& onLine) {
  const KxGeVector3d way = onLine - measured;
  // Points no farther apart than the offset get no line, as it would start at or beyond the
  // dimension line.
  if (way.length() <= sizes.offset) return;
  const KxGeVector3d along = way.normal();
  // With 10 between the points, offset 1 and extension 2, the line runs from 1 to 12.
  addLine(measured + along * sizes.offset, onLine + along * sizes.extension);
}

// The text can be read from below or from the right.
void DimensionParts::setText(const KxGePoint3d& position, const KxGeVector3d& direction) {
  constexpr double kUpright = 1e-9;
  textPosition = position;
  if (direction.isZeroLength()) return;
  const KxGeVector3d flat = KxGeMatrix3d::planeToWorld(normal).inverse() * direction.normal();
  // In the plane, (-1, 0) and (0, -1) are turned round. The tolerance lets y decide for upright
  // text, so that a tiny negative x doesn't flip it.
  const bool isUpsideDown = flat.x < -kUpright || (std::abs(flat.x) <= kUpright && flat.y < 0);
  textDirection = isUpsideDown ? -direction.normal() : direction.normal();
}
