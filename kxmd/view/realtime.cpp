/*
 * Starts the realtime pan and zoom commands. Each puts a message filter with a matching tracker on
 * the current view and stays in run until the modal loop ends. cmdPan chooses between that and the
 * command line version, or refuses inside certain view commands.
 */
#include "view/realtime.h"

#include "access/complain.h"
#include "access/host_access.h"
#include "access/host_view.h"
#include "access/local_message.h"
#include "access/variables.h"
#include "kxcore/menu_macro.h"
#include "kxcore/print.h"
#include "kxcore/text_window.h"
#include "kxcore/zoom.h"
#include "view/pan_command.h"
#include "view/pan_tracker.h"
#include "view/pan_zoom_filter.h"
#include "view/view_notices.h"
#include "view/zoom_tracker.h"

namespace {

void run(CVrInputCenter& view, std::unique_ptr<CVrMessageFilter> filter) {
  // The filter's ownership is given up here, so it mustn't be used through the pointer afterwards.
  view.setMessageFilter(filter.release());
  view.modalLoop()->run();
  view.setMessageFilter(nullptr);
}

// Whether PAN was typed at a command that has a view of its own in hand.
bool runsInsideAViewCommand() {
  if (!runsInsideACommand()) return false;
  // Only the start of the text counts: ZOOM'PAN matches ZOOM, but LINE'ZOOM doesn't. An unreadable
  // variable becomes an empty text, which matches none.
  const KxString running = textVariable(L"CMDNAMES").value_or(KxString()).makeUpper();
  for (const wchar_t* name : {L"ZOOM", L"VPOINT", L"-VIEW", L"DVIEW"})
    if (running.find(name) == 0) return true;
  return false;
}

}  // namespace

void cmdPan() {
  if (runsInsideAViewCommand())
    complain(messageText(31555, L"\n输入无效。请重试。"));
  else if (kxedIsDialogInteractive())
    cmdRtPan();
  else
    cmdPanCommandLine();
}

void cmdRtPan() {
  CVrInputCenter* view = currentDrawingView();
  if (!view) return;
  kxedGraphScr();
  // Held until the return, so it spans the whole modal loop and the notice after it.
  const KxEdAutoSwichLockViewport unlocked(view->viewDatabase(), true);
  kxutPrintf(messageText(31551, L"\n按 Esc 或 Enter 键退出，或单击右键显示快捷菜单。"));
  run(*view, std::make_unique<CGsPanZoomMsgFilter>(view, std::make_unique<CVrPanTracker>(view), true));
  notifyViewChanged();
}

void cmdRtZoom() { kxmdZoomRealtime(); }

void kxmdZoomRealtime() {
  CVrInputCenter* view = currentDrawingView();
  if (!view) return;
  const KxEdAutoSwichLockViewport unlocked(view->viewDatabase(), true);
  runRealtimeZoom(*view);
}

void runRealtimeZoom(CVrInputCenter& view) {
  kxedGraphScr();
  kxutPrintf(messageText(31501, L"\n按 Esc 或 Enter 键退出，或单击右键显示快捷菜单。"));
  run(view, std::make_unique<CGsPanZoomMsgFilter>(&view, std::make_unique<CVrZoomTracker>(&view), false));
}
