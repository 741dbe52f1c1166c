#include "host/commands/picked_curve.h"

#include <algorithm>

#include "host/kxcore/prompts.h"
#include "host/kxdb/dimensions/attaching.h"
#include "host/kxdb/drawings.h"
#include "host/view/picking.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/print.h"
#include "kxdb/arc.h"
#include "kxdb/polyline.h"
#include "kxdb/services.h"
#include "kxdb/vertex_polylines.h"

namespace {

double bulgeOf(const KxDbFullSubentPath& path) {
  const KxDbObjectId last = path.objectIds().last();
  double bulge = 0;
  if (const auto* vertex = liveObject<KxDb2dVertex>(last)) bulge = vertex->bulge();
  if (const auto* polyline = liveObject<KxDbPolyline>(last); polyline && path.hasSubent())
    polyline->getBulgeAt(static_cast<unsigned>(path.subentIndex() - 1), bulge);
  return bulge;
}

}  // namespace

std::optional<PickedCurve> pickCurve(const wchar_t* prompt) {
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  KxGePoint3d point;
  if (!drawing || askForObjectAt(prompt, point) != RTNORM) return std::nullopt;
  std::vector<KxDbObjectId> path = entityPathAt(*drawing, point);
  if (path.empty()) path = modelPathAt(*drawing, point);
  std::reverse(path.begin(), path.end());
  KxArray<KxDbObjectId> ids;
  for (const KxDbObjectId& id : path) ids.append(id);
  if (!ids.isEmpty()) {
    PickedCurve picked{.path = pathToSegment(KxDbFullSubentPath(ids), kxdbUcs2Wcs(point)), .curve = nullptr};
    std::unique_ptr<KxDbEntity> part = placedPart(picked.path);
    if (part && part->isKindOf(KxDbCurve::desc())) {
      picked.curve.reset(static_cast<KxDbCurve*>(part.release()));
      picked.isReversed = bulgeOf(picked.path) < 0;
      return picked;
    }
  }
  kxutComplain(L"There is no line or arc.\n");
  return std::nullopt;
}

std::optional<RoundShape> roundShape(const KxDbCurve& curve) {
  if (!curve.isKindOf(KxDbArc::desc()) && !curve.isKindOf(KxDbCircle::desc())) return std::nullopt;
  const KxDbCurvePiece piece = curve.pieces()[0];
  RoundShape shape{piece.origin, piece.u.crossProduct(piece.v).normal(), piece.u.length(), piece.start,
                   piece.end};
  if (curve.isKindOf(KxDbArc::desc())) shape.endAngle = static_cast<const KxDbArc&>(curve).endAngle();
  return shape;
}
