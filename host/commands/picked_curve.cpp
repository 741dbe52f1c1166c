/*
 * Finds the curve under a picked point, and describes arcs and circles by centre, normal, radius
 * and angles. pickCurve asks for the point, curveAt searches the drawing there, and curveOf turns
 * a path that was found into a separate curve as it lies in the space. The curve handed back may
 * be one that the test refused, so callers must check it themselves.
 */
#include "host/commands/picked_curve.h"

#include <algorithm>

#include "host/kxcore/complain.h"
#include "host/kxcore/prompts.h"
#include "host/kxdb/dimensions/attaching.h"
#include "host/kxdb/drawings.h"
#include "host/view/picking.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxdb/arc.h"
#include "kxdb/polyline.h"
#include "kxdb/services.h"
#include "kxdb/vertex_polylines.h"

namespace {

double bulgeOf(const KxDbFullSubentPath& path) {
  const KxDbObjectId last = path.objectIds().last();
  double bulge = 0;
  if (const auto* vertex = liveObject<KxDb2dVertex>(last)) bulge = vertex->bulge();
  // Segments are counted from 1 and bulges from 0: segment 3 has the bulge at 2.
  if (const auto* polyline = liveObject<KxDbPolyline>(last); polyline && path.hasSubent())
    polyline->getBulgeAt(static_cast<unsigned>(path.subentIndex() - 1), bulge);
  return bulge;
}

// The curve at the end of a path, as it is seen from a point; none when something else is there.
std::optional<PickedCurve> curveOf(std::vector<KxDbObjectId> path, const KxGePoint3d& point) {
  // Paths from the search start at the innermost object, while KxDbFullSubentPath takes it last,
  // where bulgeOf looks for it.
  std::reverse(path.begin(), path.end());
  KxArray<KxDbObjectId> ids;
  for (const KxDbObjectId& id : path) ids.append(id);
  PickedCurve picked{.path = pathToSegment(KxDbFullSubentPath(ids), kxdbUcs2Wcs(point)), .curve = nullptr};
  std::unique_ptr<KxDbEntity> part = placedPart(picked.path);
  if (!part || !part->isKindOf(KxDbCurve::desc())) return std::nullopt;
  picked.curve.reset(static_cast<KxDbCurve*>(part.release()));
  picked.isReversed = bulgeOf(picked.path) < 0;
  return picked;
}

// Other curves count too, so that the user hears what is wrong with them, unless one fits.
std::optional<PickedCurve> curveAt(const KxDbDatabase& drawing, const KxGePoint3d& point,
                                   const CurveTest& fits) {
  std::optional<PickedCurve> found, other;
  const auto test = [&](const std::vector<KxDbObjectId>& path) {
    std::optional<PickedCurve> curve = curveOf(path, point);
    if (!curve) return false;
    const bool isWanted = fits(*curve->curve);
    // The first of each sort is kept. When the test wants circles, a line lying over a circle goes
    // to other and the search goes on; the circle then goes to found and ends it.
    if (std::optional<PickedCurve>& place = isWanted ? found : other; !place) place = std::move(curve);
    return isWanted;
  };
  // The second search runs only when the first found nothing that fits, though other may be filled
  // by then.
  if (entityPathAt(drawing, point, test, lastAim(drawing, point)).empty()) modelPathAt(drawing, point, test);
  return found ? std::move(found) : std::move(other);
}

}  // namespace

std::optional<PickedCurve> pickCurve(const wchar_t* prompt, const CurveTest& fits) {
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  KxGePoint3d point;
  if (!drawing || askForObjectAt(prompt, point) != RTNORM) return std::nullopt;
  auto picked = curveAt(*drawing, point, fits);
  if (!picked) kxutComplain(L"There is no line or arc.\n");
  return picked;
}

std::optional<RoundShape> roundShape(const KxDbCurve& curve) {
  if (!curve.isKindOf(KxDbArc::desc()) && !curve.isKindOf(KxDbCircle::desc())) return std::nullopt;
  const KxDbCurvePiece piece = curve.pieces()[0];
  // For u (5, 0, 0) and v (0, 5, 0) the normal is (0, 0, 1) and the radius 5.
  RoundShape shape{piece.origin, piece.u.crossProduct(piece.v).normal(), piece.u.length(), piece.start,
                   piece.end};
  if (curve.isKindOf(KxDbArc::desc())) shape.endAngle = static_cast<const KxDbArc&>(curve).endAngle();
  return shape;
}
