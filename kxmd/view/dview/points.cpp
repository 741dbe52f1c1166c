/*
 * Asks for a target and a camera point, with the present ones as defaults, and sets both in the
 * view. The order is to push the old view for undo, store the target in the viewport object, and
 * only then turn the view.
 */
#include "access/complain.h"
#include "access/host_view.h"
#include "access/local_message.h"
#include "access/object_access.h"
#include "dialogs/length_field.h"
#include "kxbase/status.h"
#include "kxcore/prompts.h"
#include "kxdb/view_records.h"
#include "kxdb/viewport.h"
#include "view/dview/options.h"
#include "view/dview/view_change.h"

namespace {

// Enter takes the point that is shown.
int askPoint(const KxGePoint3d& base, const KxString& message, KxGePoint3d& point) {
  KxString prompt;
  prompt.format(message, shownLength(point.x), shownLength(point.y), shownLength(point.z));
  // Enter gives RTNONE; the callers have put the default into point beforehand.
  kxedInitGet(0, nullptr);
  return kxedGetPoint(&base, prompt, point);
}

void keepTarget(const KxGePoint3d& target) {
  const auto viewport = openObjectSafe(currentViewportId(), KxDb::kForWrite);
  // Either a layout's viewport or a record of model space; at most one cast succeeds.
  if (auto* inLayout = KxDbViewport::cast(viewport.get())) inLayout->setViewTarget(target);
  if (auto* record = KxDbAbstractViewTableRecord::cast(viewport.get())) record->setTarget(target);
}

void look(KxGsView& view, const KxGePoint3d& camera, const KxGePoint3d& target) {
  const KxGeVector3d sight = camera - target;
  if (auto* extended = dynamic_cast<KxGsViewEx*>(&view)) extended->setViewCenter({target.x, target.y});
  // The up vector comes from the line of sight alone, so an earlier twist is dropped. Camera and
  // target must differ, or there is no line of sight.
  view.setView(camera, target, sight.crossProduct(sight.perpVector()).normal(), view.fieldWidth(),
               view.fieldHeight(), projectionOf(view));
  refreshAfterViewChange();
}

}  // namespace

void dviewPoints(CDViewImpl& dview) {
  KxGsView* view = currentGraphicsView();
  if (!view) return;
  KxGePoint3d target = view->target(), camera;
  const int first =
      askPoint(view->target(), messageText(34020, L"\nSpecify target point <%s, %s, %s>: "), target);
  if (first != RTNORM && first != RTNONE) return;
  for (;;) {
    camera = view->position();
    const int second = askPoint(target, messageText(34021, L"\nSpecify camera point <%s, %s, %s>: "), camera);
    if (second != RTNORM && second != RTNONE) return;
    // With both defaults taken the view stays, but the step is still pushed for undo.
    if (first == RTNONE && second == RTNONE) return dview.pushView(*view);
    // Enter can fail here too, when the new target lies at the old camera. Only the camera is
    // asked for again.
    if (!camera.isEqualTo(target)) break;
    complain(messageText(34036, L"\nCamera and Target may not be coincident."));
  }
  dview.pushView(*view);
  keepTarget(target);
  look(*view, camera, target);
}
