/*
 * Shows a small window with a text, a button for the link if there is one, and a button to close
 * it, in the lower right corner of the main window. Both buttons end in close(), which destroys
 * the window, opens the link if that was followed, and calls back last.
 */
#include "host/frame/balloon.h"

#include "platform/machine/machine.h"
#include "platform/machine/windows.h"
#include "win/dialog.h"
#include "win/shell.h"
#include "win/window_place.h"

namespace {

constexpr int kLink = 1000;

std::vector<ControlLine> controlsFor(const KxTrayItemBubbleWindowControl& control) {
  std::vector<ControlLine> controls{{kNoId, ControlKind::Label, control.text}};
  if (!control.linkText.isEmpty()) controls.push_back({kLink, ControlKind::Push, control.linkText});
  controls.push_back({IDCANCEL, ControlKind::Push, L"\u00D7"});
  return controls;
}

}  // namespace

BEGIN_MESSAGE_MAP(Balloon, CDialog)
ON_BN_CLICKED(kLink, &Balloon::OnLink)
END_MESSAGE_MAP()

Balloon::Balloon(const KxTrayItem* item, const KxTrayItemBubbleWindowControl& control)
    : CDialog(template_),
      item_(item),
      control_(control),
      template_{.caption = control_.title, .controls = controlsFor(control_), .style = WS_POPUP} {}

void Balloon::show() {
  RECT frame, own;
  ::GetWindowRect(Machine::current().windows.main, &frame);
  ::GetWindowRect(m_hWnd, &own);
  // With a frame that ends at 1600, 900 and a balloon of 300 by 100, its corner comes to 1300,
  // 800.
  SetWindowPos(m_hWnd, nullptr, frame.right - (own.right - own.left), frame.bottom - (own.bottom - own.top),
               0, 0, SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
  ShowWindow(SW_SHOWNOACTIVATE);
}

void Balloon::close(int result) {
  // A second call does nothing, so the callback runs once for a window shown.
  if (!isOpen()) return;
  // A copy, since the callback may delete the balloon and its members with it.
  const KxTrayItemBubbleWindowControl told = control_;
  DestroyWindow();
  if (result == KxTrayItemBubbleWindowControl::kLinkFollowed && !told.link.isEmpty())
    ShellExecuteW(nullptr, L"open", told.link, nullptr, nullptr, SW_SHOWNORMAL);
  if (told.callback) told.callback(told.data, result);
}
