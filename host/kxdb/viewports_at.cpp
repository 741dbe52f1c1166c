#include "host/kxdb/viewports_at.h"

#include "host/kxdb/drawings.h"
#include "host/kxdb/external_drawings.h"
#include "kxdb/database.h"
#include "kxdb/viewport.h"
#include "kxgs/vectorize_view.h"

namespace {

bool isInFrame(const KxDbViewport& viewport, const KxGePoint3d& point) {
  const KxGeVector3d way = point - viewport.centerPoint();
  return std::abs(way.x) <= viewport.width() / 2 && std::abs(way.y) <= viewport.height() / 2;
}

}  // namespace

std::vector<ShownModel> viewportsAt(const KxDbDatabase& drawing, const KxGePoint3d& point) {
  std::vector<ShownModel> found;
  for (const KxDbObjectId& id : shownEntities(*liveObject<KxDbBlockTableRecord>(drawing.paperSpaceId()))) {
    const auto* viewport = liveObject<KxDbViewport>(id);
    KxGeMatrix3d toPaper;
    if (viewport && isInFrame(*viewport, point) && KxGsBaseVectorizeView(*viewport).getModelToPaper(toPaper))
      found.push_back({id, toPaper});
  }
  return found;
}
