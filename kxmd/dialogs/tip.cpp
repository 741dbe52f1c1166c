#include "dialogs/tip.h"

#include "access/host_access.h"
#include "dialogs/interface_font.h"
#include "kxcore/host_ui.h"

namespace {

constexpr int kBackgroundColor = 83, kTextColor = 88;  // of the host's interface

}  // namespace

BEGIN_MESSAGE_MAP(InplaceTipCtrl, CWnd)
ON_WM_ERASEBKGND()
ON_WM_PAINT()
END_MESSAGE_MAP()

InplaceTipCtrl::~InplaceTipCtrl() = default;

void InplaceTipCtrl::create(CWnd* owner) {
  Create(L"Kestrix inplace tip", L"", WS_POPUP | WS_BORDER, {}, owner, 0);
}

void InplaceTipCtrl::show(const POINT& at, const KxString& text, Placement placement) {
  if (!m_hWnd) return;
  SetWindowText(text);
  CRect place;
  {
    CClientDC context(this);
    const InterfaceFont font(context);
    context.DrawText(text.kszPtr(), &place, DT_CALCRECT);
  }
  const int width = place.Width(), height = place.Height();
  place.OffsetRect(at.x, at.y);
  if (placement == LeftOfPoint) place.OffsetRect(-width, 0);
  if (placement == AbovePoint) place.OffsetRect(-(width / 2), -height);
  MoveWindow(place);
  ShowWindow(SW_SHOWNOACTIVATE);
  Invalidate();
  UpdateWindow();
}

void InplaceTipCtrl::OnPaint() {
  CPaintDC context(this);
  CRect client;
  GetClientRect(&client);
  const CVrHostUi* host = getHostUiObject();
  context.FillSolidRect(&client, host ? host->interfaceColor(kBackgroundColor) : GetSysColor(COLOR_WINDOW));
  context.SetBkMode(TRANSPARENT);
  context.SetTextColor(host ? host->interfaceColor(kTextColor) : GetSysColor(COLOR_WINDOWTEXT));
  const InterfaceFont font(context);
  CString text;
  GetWindowText(text);
  context.TextOut(0, 0, text);
}
