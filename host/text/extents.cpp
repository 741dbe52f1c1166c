#include <algorithm>
#include <cmath>

#include "host/kxbase/rx.h"
#include "host/text/metrics.h"
#include "kxgi/context.h"
#include "kxgi/text_style.h"

KXRX_DEFINE(KxGiContext, KxRxObject, nullptr)
KXRX_DEFINE(KxGiDefaultContext, KxGiContext, nullptr)
KXRX_DEFINE(KxGiContextForDbDatabase, KxGiDefaultContext, nullptr)

namespace {

bool isLineToggle(std::wstring_view text) {
  return text.size() > 2 && text.starts_with(L"%%") &&
         std::wstring_view(L"uUoOkK").find(text[2]) != std::wstring_view::npos;
}

}  // namespace

void KxGiDefaultContext::textExtentsBox(const KxGiTextStyle& style, const wchar_t* text, int length, int,
                                        KxGePoint3d& minimum, KxGePoint3d& maximum, KxGePoint3d* end) const {
  std::wstring_view rest(text ? text : L"");
  if (length >= 0) rest = rest.substr(0, static_cast<std::size_t>(length));
  const double height = style.textSize();
  const double width = height * style.xScale();
  const double slant = std::tan(style.obliquingAngle()) * height;
  double at = 0;
  bool inked = false;
  minimum = maximum = {};
  while (!rest.empty()) {
    if (isLineToggle(rest)) {
      rest.remove_prefix(3);
      continue;
    }
    const LeadingCharacter next = leadingCharacter(rest);
    const CharacterBox box = characterBox(next.character);
    if (box.right > box.left) {
      const double left = at + box.left * width + std::min(box.ascent * slant, box.descent * slant);
      const double right = at + box.right * width + std::max(box.ascent * slant, box.descent * slant);
      minimum = {inked ? std::min(minimum.x, left) : left, std::min(minimum.y, box.descent * height), 0};
      maximum = {inked ? std::max(maximum.x, right) : right, std::max(maximum.y, box.ascent * height), 0};
      inked = true;
    }
    at += box.advance * width * style.trackingPercent();
    rest.remove_prefix(next.length);
  }
  if (end) *end = {at, 0, 0};
}
