#pragma once

#include "kxbase/array.h"
#include "kxcore/drawing_view.h"
#include "kxdb/object_id.h"

// Each changes what a view shows and keeps its proportions. Points are those of the user's coordinate system.
void kxedZoomWindow(const KxGePoint3d& corner, const KxGePoint3d& opposite, KxGsView* view);
void kxedZoomExtents(KxGsView* view);
// The limits of the drawing, and what lies outside of them.
void kxedZoomAll(KxGsView* view);
// As far out as the whole drawing needs.
void kxedZoomVmax(KxGsView* view);
void kxedZoomObject(KxGsView* view, const KxArray<KxDbObjectId>& ids);
// The factor counts from the view of the limits (0), the present view (1) or the units of the paper (2).
void kxedZoomScale(KxGsView* view, double factor, int mode, CVrInputCenter* drawingView);
// A height of 0 leaves the scale as it is.
void kxedZoomCenter(KxGsView* view, const KxGePoint3d& centre, double height);
void kxedZoomMinPnt(KxGsView* view, const KxGePoint3d& lowerLeft, double height);
void kxedZoomDynamic(KxGsView* view, const KxGePoint3d& lowerLeft, double width, double height);

// The view before the last change that was kept.
constexpr int kKxEdNoPreviousView = 5019;
int kxedZoomPrevious(KxGsView* view, IKstxDrawingSurface* surface);

// What the view shows and what the whole drawing takes up, in world coordinates.
void kxedGetCurExtents(KxGsView* view, KxGePoint3d& lowerLeft, KxGePoint3d& upperRight);
void kxedGetAllExtents(KxGePoint3d& lowerLeft, KxGePoint3d& upperRight);
// Writes the extents of the current space into the drawing.
void kxedUpdateExtents(KxDbDatabase* database, KxGsView* view);

// Keeps the present view in the drawing. The one that was kept before can be gone back to when it is to be
// remembered. A new field size changes the view first.
void vrPropagateActiveViewChanges(IKstxDrawingSurface* surface, KxDbDatabase* database, bool all, int mode,
                                  bool remember, bool regenerate, const KxGePoint2d* fieldSize);

// Lets a layout's viewport be changed although its view is locked.
class KxEdAutoSwichLockViewport {
 public:
  KxEdAutoSwichLockViewport(KxDbDatabase* database, bool unlock);
  ~KxEdAutoSwichLockViewport();
  KxEdAutoSwichLockViewport(const KxEdAutoSwichLockViewport&) = delete;
  KxEdAutoSwichLockViewport& operator=(const KxEdAutoSwichLockViewport&) = delete;

 private:
  const bool unlocks_;
};
