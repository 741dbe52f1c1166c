/*
 * Routes the messages of a drawing view to the handlers of a running view command and keeps the
 * state they share: the tracker, the drag and pan flags, the animation timer and whether the view
 * has changed. filterMessage looks a message up in a table, and what isn't there goes on to the
 * merging of update requests. onStart prepares the view; onEnd stops a pan, drag or animation that
 * still runs, passes the changed view on and closes the modal loop. A left drag may turn into an
 * animation, which then lives on the ticks of the timer started here.
 */
#include "view/view_filter.h"

#include <utility>

#include "access/host_access.h"
#include "access/host_view.h"
#include "access/local_message.h"
#include "access/variables.h"
#include "afx/wnd.h"
#include "kxcore/command_line.h"
#include "kxcore/documents.h"
#include "kxcore/frame_services.h"
#include "kxcore/input_state.h"
#include "kxcore/system.h"
#include "kxcore/zoom.h"
#include "view/tracker_step.h"
#include "win/keys.h"
#include "win/time.h"
#include "win/window.h"

namespace {

constexpr UINT kTick = 0x13A0;  // sent by the timer that needs no message loop
constexpr std::uintptr_t kWindowTimer = 2001;
constexpr int kStatusBar = 59393;

void showHelpInStatusBar(CVrFrameServices& frame) {
  CWnd* main = frame.mainFrame();
  CWnd* statusBar = main ? main->GetDescendantWindow(kStatusBar) : nullptr;
  if (statusBar)
    statusBar->SetWindowText(messageText(31556, L"按 ESC 或 ENTER 键退出，或者单击鼠标右键显示快捷菜单。"));
}

// Takes all of them off the window's queue. The application's own end is found on the way, and kept.
void removeMessages(HWND window, UINT id) {
  // PeekMessageW can return WM_QUIT whatever range of ids it is asked for, and PM_REMOVE has then
  // taken it off the queue. It is posted again with its exit code, and the loop must be left at
  // once, or the next peek would fetch the same message again.
  MSG message;
  while (PeekMessageW(&message, window, id, id, PM_REMOVE | PM_NOYIELD)) {
    if (message.message != WM_QUIT) continue;
    PostQuitMessage(static_cast<int>(message.wParam));
    return;
  }
}

}  // namespace

CGsCmdMsgFilter::CGsCmdMsgFilter(CVrInputCenter* drawingView,
                                 std::unique_ptr<CGsCmdPointTracker> pointTracker)
    : view(drawingView),
      tracker(std::move(pointTracker)),
      transparent(runsInsideACommand()),
      pressTicks(GetTickCount()) {}

CGsCmdMsgFilter::~CGsCmdMsgFilter() {
  // A filter destroyed without onEnd still has to stop its timer, or ticks would go on reaching
  // the window.
  if (timerId) killAnimationTimer();
}

bool CGsCmdMsgFilter::filterMessage(const MSG& message) {
  // The pointers name virtual methods, so a call through them reaches the override of a derived
  // filter.
  static constexpr struct {
    UINT id;
    bool (CGsCmdMsgFilter::*handler)(const MSG&);
  } kHandlers[] = {
      {WM_SIZE, &CGsCmdMsgFilter::onSize},
      {WM_PAINT, &CGsCmdMsgFilter::onPaint},
      {WM_SETCURSOR, &CGsCmdMsgFilter::onSetCursor},
      {WM_KEYDOWN, &CGsCmdMsgFilter::onKeyDown},
      {WM_KEYUP, &CGsCmdMsgFilter::onKeyUp},
      {WM_CHAR, &CGsCmdMsgFilter::onChar},
      {WM_TIMER, &CGsCmdMsgFilter::onTimer},
      {WM_MOUSEMOVE, &CGsCmdMsgFilter::onMouseMove},
      {WM_LBUTTONDOWN, &CGsCmdMsgFilter::onLButtonDown},
      {WM_LBUTTONUP, &CGsCmdMsgFilter::onLButtonUp},
      {WM_LBUTTONDBLCLK, &CGsCmdMsgFilter::onLButtonDblClk},
      {WM_RBUTTONDOWN, &CGsCmdMsgFilter::onRButtonDown},
      {WM_RBUTTONUP, &CGsCmdMsgFilter::onRButtonUp},
      {WM_MBUTTONDOWN, &CGsCmdMsgFilter::onMButtonDown},
      {WM_MBUTTONUP, &CGsCmdMsgFilter::onMButtonUp},
      {WM_MBUTTONDBLCLK, &CGsCmdMsgFilter::onMButtonDblClk},
      {WM_MOUSEWHEEL, &CGsCmdMsgFilter::onMouseWheel},
      {WM_MOUSEHOVER, &CGsCmdMsgFilter::onMouseHover},
      {WM_MOUSELEAVE, &CGsCmdMsgFilter::onMouseLeave},
  };
  // This tick is sent without a timer id, so the current one is filled in for the comparison in
  // onTimer.
  if (message.message == kTick) {
    MSG tick = message;
    tick.wParam = timerId;
    return onTimer(tick);
  }
  for (const auto& known : kHandlers)
    if (known.id == message.message) return (this->*known.handler)(message);
  return coalesceUpdates(message);
}

// Turns a run of update requests into one deferred update. When a request arrives and three more
// are queued for the window, the three are removed and a single deferred message is posted for all
// four. A view that doesn't merge its updates gets false here, and the message goes on.
bool CGsCmdMsgFilter::coalesceUpdates(const MSG& message) {
  if (!view->coalescesUpdates()) return false;
  if (message.message == view->updateRequestMessage()) {
    removeMessages(message.hwnd, message.message);
    PostMessageW(message.hwnd, view->deferredUpdateMessage(), message.wParam, 0);
    return true;
  }
  if (message.message != view->deferredUpdateMessage()) return false;
  handleDeferredUpdate(message);
  return true;
}

void CGsCmdMsgFilter::handleDeferredUpdate(const MSG& message) {
  CVrInputCenter* shown = drawingViewOf(contextOfWindow(message.hwnd));
  IKstxDrawingSurface* surface = surfaceOf(shown);
  if (!surface || !shown->isReadyForUpdate()) return;
  // Dropped only once the view is known to be able to paint, because the one paintNow below stands
  // for all of them.
  removeMessages(message.hwnd, message.message);
  const bool animated = tracker && tracker->isContinuous();
  if (animated) surface->setInteractive(true);
  surface->paintNow();
  if (animated) surface->setInteractive(false);
}

bool CGsCmdMsgFilter::onStart() {
  ended = false;
  CVrSystem* system = CVrSystem::instance();
  CVrFrameServices* frame = system ? system->vrFrameServices() : nullptr;
  CVrInputState* input = system ? system->inputState() : nullptr;
  view->setInteractionMode(7);
  if (CVrDocContext* context = currentViewContext()) context->inputObject()->beginViewCommand();
  if (frame) frame->holdFrameUpdates(true);
  if (frame) showHelpInStatusBar(*frame);

  // The view takes the point over without showing it at the cursor.
  view->setViewSwitch1(true);
  // DYNMODE is 0 only while the input point is handed over; the value read here is put back
  // afterwards.
  const std::optional<int> dynamicInput = integerVariable(L"DYNMODE");
  setIntegerVariable(L"DYNMODE", 0);
  if (input) view->syncInputPoint(input->currentInputPoint());
  if (dynamicInput) setIntegerVariable(L"DYNMODE", *dynamicInput);
  view->setViewSwitch1(false);

  if (frame) frame->holdFrameUpdates(false);
  return true;
}

bool CGsCmdMsgFilter::onEnd() {
  // The pan and the animation end before the changes are propagated, so what is passed on is the
  // view as they leave it.
  if (middlePanning) endMiddlePan();
  if (std::exchange(dragging, false)) ReleaseCapture();
  stopAnimationTimer();
  IKstxDrawingSurface* surface = surfaceOf(view);
  if (viewChanged && surface)
    vrPropagateActiveViewChanges(surface, view->viewDatabase(), false, 1, true, false, nullptr);
  // From here on, presses of the left and middle buttons start nothing new.
  ended = true;
  view->endModalLoop();
  return true;
}

void CGsCmdMsgFilter::propagateViewChanges() {
  IKstxDrawingSurface* surface = surfaceOf(view);
  if (surface && view->viewDatabase())
    vrPropagateActiveViewChanges(surface, view->viewDatabase(), true, 0, true, false, nullptr);
}

bool CGsCmdMsgFilter::onChar(const MSG& message) {
  if (message.wParam != VK_RETURN && message.wParam != VK_ESCAPE && message.wParam != VK_SPACE) return false;
  endLoop(message.wParam);
  return true;
}

void CGsCmdMsgFilter::endLoop(WPARAM key) {
  ReleaseCapture();
  CVrDocContext* context = documentViewContext();
  CVrCommandLine* commandLine = context ? context->commandLineOf() : nullptr;
  // Esc also discards the input that still waits on the command line; Enter and Space leave it
  // there.
  if (key == VK_ESCAPE && commandLine) commandLine->discardPendingInput(0);
  onEnd();
}

// Applies the inverse of the view's world-to-device matrix to the pixel, taken at device depth 0.
// Without a graphics view the answer is a default point.
KxGePoint3d CGsCmdMsgFilter::pixelToWorld(const POINT& pixel) const {
  KxGsView* graphicsView = gsViewOf(view);
  const KxGePoint3d point{static_cast<double>(pixel.x), static_cast<double>(pixel.y), 0};
  return graphicsView ? graphicsView->worldToDeviceMatrix().inverse() * point : KxGePoint3d();
}

// Needs a tracker, whose timerPeriod sets the pace. The caller stores the result in timerId, where
// 0 means that no animation runs.
std::uintptr_t CGsCmdMsgFilter::startAnimationTimer() {
  IKstxDrawingSurface* surface = surfaceOf(view);
  timeBeginPeriod(1);
  // Remembered because the two kinds of timer are stopped by different calls, and the display mode
  // may be another one by then.
  usesWindowTimer_ = surface && surface->displayModeFlag();
  if (usesWindowTimer_) return SetTimer(view->viewWindow(), kWindowTimer, tracker->timerPeriod, nullptr);
  // The multimedia timer calls back on a thread of its own. SendMessageW has the window's thread
  // handle the tick, so the tracker isn't run from the timer's thread.
  const auto tick = [](UINT, UINT, std::uintptr_t window, std::uintptr_t, std::uintptr_t) {
    SendMessageW(reinterpret_cast<HWND>(window), kTick, 0, 0);
  };
  return timeSetEvent(tracker->timerPeriod, 1, tick, reinterpret_cast<std::uintptr_t>(view->viewWindow()),
                      TIME_PERIODIC);
}

// The counterpart of startAnimationTimer, to be called only while timerId is set: timeEndPeriod
// has to match exactly one timeBeginPeriod.
void CGsCmdMsgFilter::killAnimationTimer() {
  if (usesWindowTimer_)
    KillTimer(view->viewWindow(), kWindowTimer);
  else
    timeKillEvent(static_cast<UINT>(timerId));
  timeEndPeriod(1);
  timerId = 0;
}

// Without a running timer this does nothing, so the button handlers can call it on each press. The
// tracker ends its drag first, and the display is completed when no more ticks are due.
void CGsCmdMsgFilter::stopAnimationTimer() {
  if (!timerId) return;
  if (tracker) trackerStep([&] { tracker->endDrag(); });
  killAnimationTimer();
  finishDisplay();
}

void CGsCmdMsgFilter::finishDisplay() {
  IKstxDrawingSurface* surface = surfaceOf(view);
  if (!surface) return;
  if (surface->displayModeFlag())
    surface->finishInteractiveDisplay(0);
  else
    surface->update();
}

bool CGsCmdMsgFilter::onTimer(const MSG& message) {
  // Other timers of the same window have other ids, and their messages go on.
  if (message.wParam != timerId) return false;
  // The tracker ends an animation by no longer being continuous; the next tick notices that and
  // stops the timer.
  if (tracker && tracker->isContinuous())
    trackerStep([&] { tracker->onTick(); });
  else
    stopAnimationTimer();
  return true;
}

void CGsCmdMsgFilter::zoomExtents() {
  IKstxDrawingSurface* surface = surfaceOf(view);
  KxGsView* graphicsView = gsViewOf(view);
  if (!graphicsView) return;
  kxedZoomExtents(graphicsView);
  graphicsView->update();
  surface->refresh(nullptr, true);
  // Without this, onEnd wouldn't propagate the new view.
  viewChanged = true;
}
