/*
 * Keeps a viewport's frame on the sheet together with the view shown in it. The frame has only a
 * centre, a width and a height, so it stays upright, and a rotation of the viewport goes into the
 * twist of the view instead. The list of frozen layers is replaced as a whole through change.
 * Clipping along another entity counts only while that entity is live, and the frame is then not
 * drawn.
 */
#include "kxdb/viewport.h"

#include <cmath>

#include "host/kxcore/angles.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/entities/listing.h"
#include "host/kxdb/file/member_walk.h"
#include "host/kxdb/live_ids.h"
#include "host/view/kept_view.h"
#include "kxcore/print.h"
#include "kxdb/database.h"
#include "kxdb/value.h"
#include "kxdb/visual_style.h"
#include "kxgi/draw.h"

KXDB_DEFINE(KxDbViewport, KxDbEntity, L"VIEWPORT", KXDB_VIEWPORT_MEMBERS)

void KxDbViewport::setDatabaseDefaults(const KxDbDatabase* database) {
  if (!database) return;
  KxDbEntity::setDatabaseDefaults(database);
  setVisualStyle(kxgiVisualStyleId(database, L"2dWireframe"));
}

bool KxDbViewport::isNonRectClipOn() const {
  return clipsAlongEntity_ && liveObject<KxDbEntity>(nonRectClipEntityId());
}

KxArray<KxDbObjectId> KxDbViewport::getFrozenLayerList() const { return liveIds(frozenLayers_); }

// Works on a copy that grows as it goes, so a layer that is already frozen, or given twice, is
// added once.
Kstx::ErrorStatus KxDbViewport::freezeLayersInViewport(const KxArray<KxDbObjectId>& layers) {
  KxArray<KxDbSoftPointerId> all = frozenLayers_;
  for (const KxDbObjectId& layer : layers)
    if (!all.contains(layer)) all.append(layer);
  return change(frozenLayers_, all);
}

// Layers that were not frozen are passed over without an error.
Kstx::ErrorStatus KxDbViewport::thawLayersInViewport(const KxArray<KxDbObjectId>& layers) {
  KxArray<KxDbSoftPointerId> left;
  for (const KxDbObjectId& layer : frozenLayers_)
    if (!layers.contains(layer)) left.append(layer);
  return change(frozenLayers_, left);
}

Kstx::ErrorStatus KxDbViewport::transformBy(const KxGeMatrix3d& transform) {
  if (!transform.isUniScaledOrtho()) return Kstx::eCannotScaleNonUniformly;
  const KxGeVector3d right = transform * KxGeVector3d::kXAxis, up = transform * KxGeVector3d::kYAxis;
  // In a mirrored result x cross y points down. The view is then not turned at all; only the frame
  // is scaled and moved.
  const bool isMirrored = right.crossProduct(up).z < 0;
  const double turn = isMirrored ? 0 : std::atan2(right.y, right.x);
  const double sine = std::sin(turn), cosine = std::cos(turn);
  const KxGePoint2d centre = viewCenter();
  setTwistAngle(twistAngle() + turn);
  // The view centre turns with the twist, so that the same part of the model stays in the middle:
  // a quarter turn takes (1, 0) to (0, 1).
  setViewCenter({centre.x * cosine - centre.y * sine, centre.x * sine + centre.y * cosine});
  // Nearer to a quarter turn than to none or a half, the upright frame exchanges its sides. The
  // view height must be set first, while the old sides are still there, to keep the scale: 200 by
  // 100 with view height 50 has scale 2, and becomes 100 by 200 with view height 100, which is 2
  // again.
  if (std::abs(sine) > std::abs(cosine)) {
    const double across = height();
    setViewHeight(viewHeight() * width() / height());
    setHeight(width());
    setWidth(across);
  }
  // The view height is not scaled along, so what is shown grows or shrinks with the frame.
  setWidth(width() * transform.scale());
  setHeight(height() * transform.scale());
  return setCenterPoint(transform * centerPoint());
}

// The outline along which it is cut stands for its frame.
bool KxDbViewport::subWorldDraw(KxGiWorldDraw* draw) {
  if (isNonRectClipOn()) return true;
  const double x = width() / 2, y = height() / 2;
  const KxGePoint3d corners[] = {
      centerPoint() + KxGeVector3d{-x, -y, 0}, centerPoint() + KxGeVector3d{x, -y, 0},
      centerPoint() + KxGeVector3d{x, y, 0}, centerPoint() + KxGeVector3d{-x, y, 0}};
  draw->geometry().polygon(4, corners);
  return true;
}

void KxDbViewport::list() const {
  KxDbEntity::list();
  kxutPrintf(L"  Viewport number %d\n", number());
  listPoint(L"center point", centerPoint());
  kxutPrintf(L"  Width %s  Height %s\n", shownLength(width()), shownLength(height()));
  listNumbers(L"view target", viewTarget());
  listNumbers(L"view direction", KxGePoint3d() + viewDirection());
  if (std::abs(twistAngle()) > kLeastTwist) kxutPrintf(L"  View turned by %s\n", shown(Turn{twistAngle()}));
  // Sheet height over view height: a frame 10 high that shows 40 has scale 0.25. A perspective
  // view gets no scale.
  const KxString scale =
      perspectiveEnabled() ? L"" : KxValue(height() / viewHeight()).format(L"  Scale %sn1");
  kxutPrintf(L"  View height %s%s%s%s\n", shownLength(viewHeight()), scale, isLocked() ? L"  Locked" : L"",
             isOn() ? L"" : L"  Off");
}
