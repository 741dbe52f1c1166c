/*
 * Aims a viewport at the whole model: measures the model along the viewport's own axes, or the
 * drawing's limits if the model is empty, and sets target, centre and height to fit.
 */
#include "host/view/new_viewport.h"

#include <algorithm>

#include "host/kxdb/drawing_state.h"
#include "host/kxgs/fitting.h"
#include "host/view/kept_view.h"
#include "kxdb/database.h"
#include "kxdb/services.h"
#include "kxdb/viewport.h"

void showModelIn(KxDbViewport& viewport) {
  constexpr double kMargin = 1.05;
  const KxDbDatabase* drawing = viewport.database();
  // A viewport that belongs to no drawing yet goes by the working one.
  if (!drawing) drawing = kxdbHostApplicationServices()->workingDatabase();
  if (!drawing) return;
  GsView view;
  showKept(viewport, view);
  const KxGeMatrix3d axes = axesOf(view);
  Box box = drawing->state().extents.of(drawing->modelSpaceId(), axes);
  if (box.isEmpty())
    for (const KxGePoint3d& corner : {drawing->limmin(), drawing->limmax()}) box.add(axes * corner);
  const KxGeVector3d size = box.most - box.least;
  // A model 200 by 50 in a viewport 10 wide and 5 high needs the greater of 50 and 200 * 5 / 10,
  // which is 100; with the margin, 105.
  const double height = std::max(size.y, size.x * viewport.height() / viewport.width());
  viewport.setViewTarget(axes.inverse() * (box.least + size * 0.5));
  viewport.setViewCenter({});
  viewport.setViewHeight(height > 0 ? height * kMargin : viewport.height());
}
