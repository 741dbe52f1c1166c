/*
 * Works out where a single-line text starts, which way it runs and what size it has, from its
 * alignment and the measured extents of its letters. placeOf starts from the text's own values and
 * then either fits them between two points or shifts the start away from the alignment point.
 * placeChangedText applies to objects after a change and leaves the adjusting to the text itself.
 */
#include "host/text/text_placing.h"

#include "kxdb/attribute.h"
#include "kxdb/text_style.h"
#include "kxgi/context.h"
#include "kxgi/text_style.h"

namespace {

// Measured from the start of the baseline, in the units of the drawing.
struct Extents {
  double width = 0;     // what the text takes on its line
  double overhang = 0;  // of its ink to the left of its start, below 0
  double bottom = 0;
  double top = 0;
  double belowBaseline = 0;  // how deep the font reaches
};

bool isSpace(wchar_t c) { return c == L' '; }

Extents measure(const KxDbText& text, double height, double widthFactor) {
  KxGiTextStyle style;
  giFromDbTextStyle(style, text.textStyle());
  // These three come after the style was copied, as the text's own size, width and slant replace
  // the style's.
  style.setTextSize(height);
  style.setXScale(widthFactor);
  style.setObliquingAngle(text.oblique());
  const KxString shown = text.textString();
  KxGePoint3d least, most, end;
  KxGiDefaultContext().textExtentsBox(style, shown, shown.length(), 0, least, most, &end);

  Extents extents{.width = end.x, .bottom = least.y, .top = most.y};
  const KxGiFont* font = style.getFont();
  // The font's depth is scaled to this text: 2 of a font height of 10 make 1 at height 5.
  if (font) extents.belowBaseline = height * std::abs(font->belowBaseline) / font->height;
  if (shown.isEmpty()) return extents;
  // Fonts of the host's own leave no room behind the last character.
  if (font && font->isShapeFile && !isSpace(shown.view().back())) extents.width = most.x;
  if (text.oblique() == 0 && !isSpace(shown.view().front())) extents.overhang = std::min(least.x, 0.0);
  return extents;
}

}  // namespace

bool isBetweenTwoPoints(const KxDbText& text) {
  const int across = text.horizontalMode();
  return text.verticalMode() == KxDbText::kBaseline &&
         (across == KxDbText::kAligned || across == KxDbText::kFit);
}

TextPlace placeOf(const KxDbText& text) {
  const KxGeMatrix3d plane = KxGeMatrix3d::planeToWorld(text.normal());
  const KxGeVector3d x = plane * KxGeVector3d{std::cos(text.rotation()), std::sin(text.rotation()), 0};
  const KxGeVector3d y = text.normal().crossProduct(x);
  TextPlace place{text.position(), x, text.height(), text.widthFactor()};
  const int across = text.horizontalMode(), up = text.verticalMode();
  if (isBetweenTwoPoints(text)) {
    const double span = text.alignmentPoint().distanceTo(text.position());
    // A mirrored text runs back from its start.
    const KxGeVector3d way = text.alignmentPoint() - text.position();
    // Two equal points give no direction, and the one from the rotation stays.
    if (span > 0) place.direction = (text.isMirroredInX() ? -way : way).normal();
    // Fit replaces the width factor, so it measures with 1; aligned keeps its factor and changes
    // the height. For a span of 20 and a measured width of 8, fit gives the factor 2.5, and
    // aligned makes a height of 2 into 5.
    const double factor = across == KxDbText::kFit ? 1 : place.widthFactor;
    const Extents extents = measure(text, place.height, factor);
    const double width = extents.width + extents.overhang;
    if (width <= 0 || span <= 0) return place;
    if (across == KxDbText::kFit)
      place.widthFactor = span / width;
    else
      place.height *= span / width;
    return place;
  }
  // Left on the baseline is the one mode here that starts at the position; those below start from
  // the alignment point.
  if (up == KxDbText::kBaseline && across == KxDbText::kLeft) return place;

  const Extents extents = measure(text, place.height, place.widthFactor);
  double dx = 0, dy = 0;
  if (across == KxDbText::kCentre || across == KxDbText::kMiddle)
    dx = -(extents.width + extents.overhang) / 2;
  // The overhang is 0 or negative: width 10 and overhang -0.5 shift by -9.5, and centred by -4.75.
  if (across == KxDbText::kRight) dx = -extents.width - extents.overhang;
  if (up == KxDbText::kBottom) dy = extents.belowBaseline;
  if (up == KxDbText::kVerticalMiddle) dy = -place.height / 2;
  if (up == KxDbText::kTop) dy = -place.height;
  // Middle centres the ink itself: from -1 to 3 it moves down by 1.
  if (up == KxDbText::kBaseline && across == KxDbText::kMiddle) dy = -(extents.top + extents.bottom) / 2;
  place.start = text.alignmentPoint() + x * dx + y * dy;
  return place;
}

namespace {

bool hasLines(KxDbText& text) {
  const auto* attribute = KxDbAttribute::cast(&text);
  const auto* definition = KxDbAttributeDefinition::cast(&text);
  return (attribute && attribute->isMTextAttribute()) ||
         (definition && definition->isMTextAttributeDefinition());
}

}  // namespace

void placeChangedText(KxDbObject& object) {
  auto* text = KxDbText::cast(&object);
  if (!text || text->isErased() || hasLines(*text)) return;
  if (text->horizontalMode() != KxDbText::kLeft || text->verticalMode() != KxDbText::kBaseline)
    text->adjustAlignment(text->database());
}
