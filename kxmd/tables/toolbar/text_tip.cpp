#include "tables/toolbar/text_tip.h"

#include <algorithm>

#include "dialogs/interface_font.h"
#include "win/rounded.h"

namespace TableUITools {

namespace {

constexpr int kMostWidth = 345, kMargin = 6, kCorner = 5;
constexpr COLORREF kTextColor = 0x646464;

// A line ends with the character that makes it too wide.
std::vector<CString> wrapped(CDC& context, const CString& text) {
  std::vector<CString> lines;
  std::wstring line;
  for (const wchar_t character : std::wstring_view(text)) {
    line += character;
    if (context.GetTextExtent(line.c_str()).cx < kMostWidth) continue;
    lines.push_back(line.c_str());
    line.clear();
  }
  if (!line.empty()) lines.push_back(line.c_str());
  return lines;
}

}  // namespace

BEGIN_MESSAGE_MAP(CTipWnd, CWnd)
ON_WM_PAINT()
ON_WM_SIZE()
ON_WM_ERASEBKGND()
ON_WM_MOUSEMOVE()
END_MESSAGE_MAP()

CTipWnd::~CTipWnd() { DestroyWindow(); }

void CTipWnd::hide() {
  if (m_hWnd) ShowWindow(SW_HIDE);
}

bool CTipWnd::showText(CWnd& owner, const CString& text, const CPoint& at, int room) {
  if (!m_hWnd && Create(L"KSTX::TextTip", L"", WS_POPUP, {}, &owner, 0)) {
    constexpr BYTE kOpaque = 255;
    ModifyStyleEx(0, WS_EX_LAYERED);
    SetLayeredWindowAttributes(m_hWnd, 0, kOpaque, LWA_ALPHA);
  }
  CString shown;
  GetWindowText(shown);
  if (IsWindowVisible() && (shown == text || at_ == at)) return false;
  int width = 0;
  {
    CClientDC context(this);
    const InterfaceFont font(context);
    if (context.GetTextExtent(text).cx <= room) {
      hide();
      return false;
    }
    lines_ = wrapped(context, text);
    for (const CString& line : lines_) {
      const CSize size = context.GetTextExtent(line);
      width = std::max<int>(width, size.cx);
      lineHeight_ = std::max<int>(lineHeight_, size.cy);
    }
  }
  at_ = at;
  SetWindowText(text);
  const int height = static_cast<int>(lines_.size()) * lineHeight_ + kMargin;
  MoveWindow(CRect(at, CSize(width + 2 * kMargin, height)));
  ShowWindow(SW_SHOWNOACTIVATE);
  Invalidate();
  UpdateWindow();
  return true;
}

void CTipWnd::OnSize(UINT, int width, int height) {
  SetWindowRgn(m_hWnd, CreateRoundRectRgn(0, 0, width, height, kCorner, kCorner), TRUE);
}

// Paler towards the upper edge.
void CTipWnd::OnPaint() {
  constexpr int kBands = 15;
  CPaintDC context(this);
  CRect client;
  GetClientRect(&client);
  for (int band = 0; band < kBands; ++band) {
    CRect area = client;
    area.bottom = client.bottom - client.Height() * band / kBands;
    area.top = client.bottom - client.Height() * (band + 1) / kBands;
    context.FillSolidRect(&area, RGB(239 + band, 230 + 5 * band / 3, 240 + band));
  }
  CPen frame(PS_SOLID, 1, kTextColor);
  const HGDIOBJ before = context.SelectObject(frame.m_hObject);
  RoundRect(context.m_hDC, 0, 0, client.right, client.bottom, kCorner, kCorner);
  context.SelectObject(before);
  context.SetBkMode(TRANSPARENT);
  context.SetTextColor(kTextColor);
  const InterfaceFont font(context);
  int y = kMargin / 2;
  for (const CString& line : lines_) {
    context.TextOut(kMargin, y, line);
    y += lineHeight_;
  }
}

}  // namespace TableUITools
