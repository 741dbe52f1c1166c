/*
 * Runs the orbit commands. A command first checks that the view may be turned, settles the centre
 * and isolates the preselected objects, then stays in the host's modal loop while a message filter
 * drives the tracker. Objects on the stack take the isolation and the input flag back once the
 * loop returns.
 */
#include "view/orbit_commands.h"

#include "access/complain.h"
#include "access/host_view.h"
#include "access/local_message.h"
#include "access/variables.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/input_state.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxcore/system.h"
#include "kxcore/text_window.h"
#include "kxdb/open.h"
#include "kxdb/viewport.h"
#include "view/orbit_centre.h"
#include "view/orbit_isolation.h"
#include "view/orbit_transparent_filter.h"

namespace {

// Lets the host know of an orbit for as long as it runs.
class OrbitFlag {
 public:
  OrbitFlag() : input_(CVrSystem::instance()->inputState()), before_(input_ ? input_->flags() : 0) {
    constexpr int kOrbit = 0x10;
    if (input_) input_->setFlags(before_ | kOrbit);
  }
  ~OrbitFlag() {
    // Writing the earlier value back, rather than clearing the bit, keeps the bit set where it was
    // set before.
    if (input_) input_->setFlags(before_);
  }
  OrbitFlag(const OrbitFlag&) = delete;
  OrbitFlag& operator=(const OrbitFlag&) = delete;

 private:
  CVrInputState* const input_;
  const int before_;
};

// The client info of the graphics view leads to the viewport in the database. Without a surface, a
// view or a viewport that opens, the view counts as not locked.
bool isViewLocked() {
  IKstxDrawingSurface* surface = kxedGetCurDrawingSurface();
  KxGsView* shown = surface ? surface->gsView() : nullptr;
  if (!shown) return false;
  KxGsClientViewInfo info;
  shown->getClientViewInfo(info);
  const KxDbObjectPointer<KxDbViewport> viewport(info.viewportObjectId);
  return viewport && viewport->isLocked();
}

// Tells the user why not.
bool checkOrbitAllowed() {
  constexpr int kPaper = 1;
  // A TILEMODE other than 0 means the model tab, where no more checks are needed. On a layout,
  // CVPORT 1 is the paper itself, and other numbers are viewports that may be locked.
  if (integerVariable(L"TILEMODE").value_or(0) != 0) return true;
  if (integerVariable(L"CVPORT") == kPaper) {
    complain(messageText(31572, L"\n** 3DORBIT 仅在模型空间中有效 **"));
    return false;
  }
  if (!isViewLocked()) return true;
  complain(messageText(31573, L"该命令在锁定视图的视口中不可用\n"));
  return false;
}

// The filter takes over the tracker, so the reference relies on the filter being alive. That is
// why leaveOrbitDisplay comes before the filter is taken out of the view.
template <typename Filter>
void orbit(CVrInputCenter& view, const std::optional<KxGePoint3d>& centre, OrbitMode mode, bool noHitTest) {
  auto owned = std::make_unique<CVr3dOrbitTracker>(&view, centre, mode, noHitTest);
  CVr3dOrbitTracker& tracker = *owned;
  view.setMessageFilter(new Filter(&view, std::move(owned)));
  tracker.enterOrbitDisplay();
  view.modalLoop()->run();
  tracker.leaveOrbitDisplay();
  view.setMessageFilter(nullptr);
}

void run3dOrbit(OrbitMode mode, bool useDefaultCentre) {
  if (!checkOrbitAllowed()) return;
  CVrInputCenter* view = currentDrawingView();
  if (!view) return;
  kxedGraphScr();
  std::optional<KxGePoint3d> centre;
  if (!useDefaultCentre) {
    KxGePoint3d point;
    // The prompt comes before the isolation, so cancelling it leaves nothing to take back.
    if (kxedGetPoint(nullptr, messageText(31574, L"指定动态观察的中心点:"), point) != RTNORM) return;
    centre = kxdbUcs2Wcs(point);
  }
  const OrbitIsolation isolation;
  // Has to follow the isolation: the others are hidden by now, so they no longer count for the
  // centre.
  if (useDefaultCentre && isolation.hasPreselection()) centre = drawingExtentsCentre(view->viewDatabase());
  kxutPrintf(messageText(31571, L"\n按 ESC 或 ENTER 键退出，或者单击鼠标右键显示快捷菜单。"));
  const OrbitFlag flag;
  orbit<CGs3dorbitMsgFilter>(*view, centre, mode, false);
}

}  // namespace

void cmd3dOrbit() { run3dOrbit(OrbitMode::Constrained, true); }
void cmd3dFOrbit() { run3dOrbit(OrbitMode::Free, true); }
void cmd3dCOrbit() { run3dOrbit(OrbitMode::Continuous, true); }
void cmd3dXOrbit() { run3dOrbit(OrbitMode::Horizontal, true); }
void cmd3dYOrbit() { run3dOrbit(OrbitMode::Up, true); }
void cmd3dZOrbit() { run3dOrbit(OrbitMode::Roll, true); }
void cmd3dOrbitCtr() { run3dOrbit(OrbitMode::Constrained, false); }

void cmd3dOrbitTransparent() {
  CVrInputCenter* view = currentDrawingView();
  if (!view) return;
  view->setInputSwitch(true);
  // Shift may have been released before the command starts, and then no orbit begins.
  if (!checkOrbitAllowed() || !vredIsPressShift()) return;
  const OrbitIsolation isolation;
  // Ctrl is read once, at the start; it makes the orbit free and also turns the hit test off.
  const bool isFree = vredIsPressCtrl();
  orbit<CGs3dorbitTransparentMsgFilter>(*view, drawingExtentsCentre(view->viewDatabase()),
                                        isFree ? OrbitMode::Free : OrbitMode::Constrained, isFree);
}
