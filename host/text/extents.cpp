/*
 * Measures a line of text for a drawing context and notes the poly draw mode in the machine's call
 * log. The boxes that layOutLine gives for a height of 1 are scaled, slanted and joined here.
 */
#include <algorithm>
#include <cmath>

#include "host/kxbase/rx.h"
#include "host/text/metrics.h"
#include "kxgi/context.h"
#include "kxgi/text_style.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"

KXRX_DEFINE(KxGiContext, KxRxObject, nullptr)
KXRX_DEFINE(KxGiDefaultContext, KxGiContext, nullptr)
KXRX_DEFINE(KxGiContextForDbDatabase, KxGiDefaultContext, nullptr)

void KxGiContextForDbDatabase::setTtfPolyDrawMode(bool on) {
  Machine::current().calls.add(L"setTtfPolyDrawMode", L"%d", on);
}

void KxGiDefaultContext::textExtentsBox(const KxGiTextStyle& style, const wchar_t* text, int length, int,
                                        KxGePoint3d& minimum, KxGePoint3d& maximum, KxGePoint3d* end) const {
  std::wstring_view measured(text ? text : L"");
  // A negative length means the whole text; one beyond its end is cut by substr.
  if (length >= 0) measured = measured.substr(0, static_cast<std::size_t>(length));
  const double height = style.textSize();
  const double width = height * style.xScale();
  const double slant = std::tan(style.obliquingAngle()) * height;
  const LineOfText line = layOutLine(measured, style.trackingPercent());
  minimum = maximum = {};
  for (const CharacterBox& box : line.ink) {
    const bool isFirst = &box == &line.ink.front();
    const double left = box.left * width + std::min(box.ascent * slant, box.descent * slant);
    const double right = box.right * width + std::max(box.ascent * slant, box.descent * slant);
    // The first box sets x, so the result begins at the ink. y starts from 0, so the baseline is
    // always inside.
    minimum = {isFirst ? left : std::min(minimum.x, left), std::min(minimum.y, box.descent * height), 0};
    maximum = {isFirst ? right : std::max(maximum.x, right), std::max(maximum.y, box.ascent * height), 0};
  }
  // Blanks count here, though they have no ink.
  if (end) *end = {line.length * width, 0, 0};
}
