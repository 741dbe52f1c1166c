#include "options/long_text_static.h"

#include <algorithm>

#include "dialogs/control_text.h"
#include "win/text_ellipsis.h"

BEGIN_MESSAGE_MAP(CLongTextStatic, CStatic)
ON_WM_PAINT()
END_MESSAGE_MAP()

void CLongTextStatic::OnPaint() {
  CPaintDC context(this);
  RECT area;
  GetClientRect(&area);
  CFont* font = GetParent()->GetFont();
  CFont* before = font ? context.SelectObject(font) : nullptr;
  std::wstring text(controlText(*this).view());
  const int width = context.GetTextExtent(text.c_str()).cx, room = area.right - area.left;
  if (width > room) {
    const int count = static_cast<int>(text.size()), half = room * count / (2 * width);
    const auto first = static_cast<std::size_t>(std::max(half - 5, 0));
    const auto last = static_cast<std::size_t>(std::max(half - 4, 0));
    text = text.substr(0, first) + L"..." + text.substr(text.size() - last);
  }
  context.FillSolidRect(&area, GetSysColor(COLOR_BTNFACE));
  context.DrawText(text.c_str(), &area, DT_CENTER | DT_VCENTER | DT_NOPREFIX);
  if (before) context.SelectObject(before);
}
