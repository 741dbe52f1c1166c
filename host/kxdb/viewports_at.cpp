/*
 * Finds the viewports on a paper, the outlines along which they are cut, and those that show the
 * model at a given point. viewportsAt builds on the rest: openViewports gives the candidates,
 * outlineOf their shape, and the vectorizer the matrix to the paper. An outline comes from drawing
 * the clipping entity into a Picture, or from the plain rectangle if that gives too little.
 */
#include "host/kxdb/viewports_at.h"

#include "host/kxdb/drawings.h"
#include "host/kxdb/references/external_drawings.h"
#include "host/kxgi/picture.h"
#include "host/view/pixel_distance.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/viewport.h"
#include "kxgs/vectorize_view.h"

namespace {

// Counterclockwise from the lower left, in the plane of the paper.
std::vector<KxGePoint3d> corners(const KxDbViewport& viewport) {
  const KxGeVector3d x = KxGeVector3d::kXAxis * (viewport.width() / 2);
  const KxGeVector3d y = KxGeVector3d::kYAxis * (viewport.height() / 2);
  const KxGePoint3d center = viewport.centerPoint();
  return {center - x - y, center + x - y, center + x + y, center - x + y};
}

bool isInside(const KxGePoint3d& point, const std::vector<KxGePoint3d>& outline) {
  std::vector<KxGeVector3d> fromPoint;
  // Moves the outline so that the point lies at the origin, from which PixelDistance measures.
  // Height is dropped, so only the place on the paper counts.
  for (const KxGePoint3d& corner : outline) fromPoint.push_back({corner.x - point.x, corner.y - point.y, 0});
  const PixelDistance away(fromPoint, true);
  // A point on the edge counts as inside despite rounding.
  return away.isInside || away.toEdge < 1e-9;
}

}  // namespace

KxArray<KxArray<KxGePoint3d>> clipLoopsOf(const KxDbViewport& viewport) {
  KxArray<KxArray<KxGePoint3d>> loops;
  Picture picture{KxGsView()};
  auto* outline = liveObject<KxDbEntity>(viewport.nonRectClipEntityId());
  // With clipping off or the entity gone nothing is drawn, and the result is empty.
  if (viewport.isNonRectClipOn() && outline) picture.draw(*outline);
  for (const Picture::Element& element : picture.elements()) {
    KxArray<KxGePoint3d> loop;
    for (const KxGePoint3d& point : element.points) loop.append(point);
    loops.append(loop);
  }
  return loops;
}

std::vector<KxGePoint3d> outlineOf(const KxDbViewport& viewport) {
  std::vector<KxGePoint3d> outline;
  for (const KxArray<KxGePoint3d>& loop : clipLoopsOf(viewport))
    outline.insert(outline.end(), loop.begin(), loop.end());
  // Fewer than three points enclose nothing, so the rectangle is used. Several loops are strung
  // together into one outline.
  return outline.size() > 2 ? outline : corners(viewport);
}

std::vector<CutViewport> cutViewports(const KxDbBlockTableRecord& paper) {
  std::vector<CutViewport> all;
  for (const KxDbObjectId& id : ObjectAccess::entities(paper))
    if (const auto* viewport = liveObject<KxDbViewport>(id); viewport && viewport->isNonRectClipOn())
      all.push_back({id, viewport->nonRectClipEntityId()});
  return all;
}

std::vector<KxDbObjectId> openViewports(const KxDbBlockTableRecord& paper) {
  std::vector<KxDbObjectId> open;
  for (const KxDbObjectId& id : ObjectAccess::entities(paper))
    if (const auto* viewport = liveObject<KxDbViewport>(id);
        viewport && viewport->isOn() && !isHidden(*viewport))
      open.push_back(id);
  return open;
}

std::vector<ShownModel> viewportsAt(const KxDbDatabase& drawing, const KxGePoint3d& point) {
  std::vector<ShownModel> found;
  for (const KxDbObjectId& id : openViewports(*liveObject<KxDbBlockTableRecord>(drawing.paperSpaceId()))) {
    // Needs no check, as openViewports lists only ids that led to a live viewport.
    const auto& viewport = *liveObject<KxDbViewport>(id);
    KxGeMatrix3d toPaper;
    // The matrix is asked for last, only where the point is inside; a viewport that can't give one
    // is left out.
    if (!viewport.perspectiveEnabled() && isInside(point, outlineOf(viewport)) &&
        KxGsBaseVectorizeView(viewport).getModelToPaper(toPaper))
      found.push_back({id, toPaper});
  }
  return found;
}
