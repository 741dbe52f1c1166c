/*
 * Asks for a displacement on the command line and moves the current view by it. askDisplacement
 * gives a vector in user coordinates, or nothing on a cancel, in which case the view is left
 * alone. pan turns the vector into eye axes, moves the camera, refreshes and passes the change on.
 */
#include "view/pan_command.h"

#include <optional>

#include "access/complain.h"
#include "access/host_view.h"
#include "access/local_message.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/prompts.h"
#include "kxcore/zoom.h"
#include "view/view_notices.h"

namespace {

constexpr int kInput = 2056;

int askPoint(const KxGePoint3d* base, const KxString& prompt, KxGePoint3d& point) {
  kxedInitGet(kInput, nullptr);
  return kxedGetPoint(base, prompt, point);
}

void refuse() { complain(messageText(31554, L"\n需要两点或后跟 ENTER 的位移。")); }

// Two points, or one that is the displacement itself; none when the user gives up.
std::optional<KxGeVector3d> askDisplacement() {
  KxGePoint3d from, to;
  int status = askPoint(nullptr, messageText(31552, L"\n指定基点或位移: "), from);
  for (; status == RTNONE || status == RTKWORD;
       status = askPoint(nullptr, messageText(31552, L"\n指定基点或位移: "), from)) {
    refuse();
    kxedEatCommandThroat();
  }
  if (status != RTNORM) return std::nullopt;
  while ((status = askPoint(&from, messageText(31553, L"\n指定第二点: "), to)) == RTKWORD) refuse();
  // After 3,4 a bare ENTER gives the displacement (3, 4), while a second point 5,5 gives (2, 1).
  if (status == RTNONE) return from.asVector();
  return status == RTNORM ? std::optional(to - from) : std::nullopt;
}

void pan(CVrInputCenter& view, const KxGeVector3d& displacement) {
  KxGsView* graphicsView = gsViewOf(&view);
  if (!graphicsView || !view.viewDatabase()) return;
  IKstxDrawingSurface* surface = surfaceOf(&view);
  // Negated because the camera moves against the drawing: to shift the drawing 10 to the right, it
  // goes 10 to the left.
  const KxGeVector3d by = graphicsView->viewingMatrix() * -kxdbUcs2Wcs(displacement);
  graphicsView->dolly(by.x, by.y, by.z);
  if (!surface->displayModeFlag()) surface->refresh(nullptr, true);
  vrPropagateActiveViewChanges(surface, view.viewDatabase(), true, 1, true, false, nullptr);
}

}  // namespace

void cmdPanCommandLine() {
  CVrInputCenter* view = currentDrawingView();
  if (!view) return;
  // Named so that it lives until the function returns and covers both the prompts and the pan.
  const KxEdAutoSwichLockViewport unlocked(view->viewDatabase(), true);
  const std::optional<KxGeVector3d> displacement = askDisplacement();
  if (!displacement) return;
  pan(*view, *displacement);
  notifyViewChanged();
}
