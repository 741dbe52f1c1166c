/*
 * Reads from a single-line text where it is aligned, which way it runs and how large its lines
 * come out. The style for measuring is made from the text first, then each line is measured with
 * it, and the extents of the first line help to find the top of the text above its alignment
 * point. Nothing here changes the text.
 */
#include "text/editor/line_geometry.h"

#include <numbers>

#include "access/working_drawing.h"
#include "kxdb/database.h"
#include "kxdb/text_style.h"
#include "kxgi/context.h"
#include "text/model/tolerance.h"

// Without a height of its own the text takes that of its own database, then that of the working
// drawing, and 0 when there is neither.
double textHeightOrDefault(const KxDbText& text) {
  if (text.height() != 0) return text.height();
  const KxDbDatabase* drawing = text.database() ? text.database() : workingDrawing();
  return drawing ? drawing->textsize() : 0;
}

KxGePoint3d textLocation(const KxDbText& text) {
  const int across = text.horizontalMode();
  // In the other alignments the alignment point counts, even for a text at the left that isn't on
  // the baseline.
  const bool startsAtPosition =
      text.verticalMode() == KxDbText::kBaseline && (across == KxDbText::kLeft || isAlignedOrFitted(text));
  return startsAtPosition ? text.position() : text.alignmentPoint();
}

bool isAlignedOrFitted(const KxDbText& text) {
  return text.horizontalMode() == KxDbText::kAligned || text.horizontalMode() == KxDbText::kFit;
}

bool isTurnedRound(const KxDbText& text) {
  const bool isFromBelow = (text.normal() - -KxGeVector3d::kZAxis).isZeroLength();
  return text.isMirroredInX() && isAlignedOrFitted(text) && !isFromBelow;
}

LineDirections directionsOf(const KxDbText& text) {
  const KxGeVector3d normal = text.normal();
  const double rotation = text.rotation() + (isTurnedRound(text) ? std::numbers::pi : 0);
  // The rotation counts from the normal's perpendicular vector, and y follows from the normal and
  // x, so the two stay at right angles on any plane.
  const KxGeVector3d x = KxGeMatrix3d::rotation(rotation, normal) * normal.perpVector();
  return {x, normal.crossProduct(x)};
}

KxGiTextStyle measuringStyle(const KxDbText& text) {
  KxGiTextStyle style;
  giFromDbTextStyle(style, text.textStyle());
  style.setObliquingAngle(text.oblique());
  style.setTextSize(textHeightOrDefault(text));
  style.setXScale(text.widthFactor());
  style.setUpsideDown(text.isMirroredInY() || style.isUpsideDown());
  style.setBackward(false);
  return style;
}

LineExtents measureLine(const KxGiTextStyle& style, const KxString& line) {
  constexpr int kWholeInk = 0x20;
  KxGiContextForDbDatabase context;
  context.setDatabase(workingDrawing());
  KxGePoint3d least, most, end;
  context.textExtentsBox(style, line, line.length(), kWholeInk, least, most, &end);
  const KxGiFont* font = style.getFont();
  const bool endsWithInk = font && font->isShapeFile;
  const bool beginsWithBlank = !line.isEmpty() && line.view().front() == L' ';
  const bool endsWithBlank = !line.isEmpty() && line.view().back() == L' ';
  // Blanks have no ink, so a line that begins with one counts from its start, and one that ends
  // with one reaches to where the next character would stand. Slanted text counts from its start
  // too.
  return {.left = isZero(style.obliquingAngle()) && !beginsWithBlank ? least.x : 0,
          .right = endsWithInk && !endsWithBlank ? most.x : end.x,
          .end = end.x,
          .bottom = least.y,
          .top = most.y,
          .isInkWhole = endsWithInk || least.y < -kTolerance};
}

// With a height of 10 and 3 below the baseline this gives 13 for the bottom, 5 for the middle, 0
// for the top and 10 for the baseline.
double heightAboveLocation(const KxDbText& text, const LineExtents& firstLine, double belowBaseline) {
  const double height = textHeightOrDefault(text);
  switch (text.verticalMode()) {
    case KxDbText::kBottom:
      return height + belowBaseline;
    case KxDbText::kVerticalMiddle:
      return height / 2;
    case KxDbText::kTop:
      return 0;
    default:
      return text.horizontalMode() == KxDbText::kMiddle ? firstLine.toMiddle(height) : height;
  }
}
