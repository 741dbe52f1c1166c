/*
 * Sets indents, sizes and the location of the multiline text so that its paragraphs lie like
 * single-line texts. The alignment chooses among three ways: a height for each line, a character
 * width for each line, or indents that share out the room beside shorter lines. All of them
 * measure the lines first and then place the whole by its first line or its longest one. Each
 * paragraph is taken as one line, so only its first line is read.
 */
#include "text/editor/line_geometry.h"
#include "text/editor/line_text.h"
#include "text/editor/session.h"
#include "text/editor/text_lines.h"
#include "text/model/tolerance.h"

// The lines of single-line texts stand under each other as the texts' alignment wants.

namespace {

KxString lineOf(const TextEditorParagraph& paragraph) {
  const TextEditorLine* line = paragraph.lineAt(0);
  return line ? singleLineString(*line) : KxString();
}

template <typename Change>
void changeAttributes(TextEditor& model, const TextEditorParagraph& paragraph, Change change) {
  const TextEditorLine* line = paragraph.lineAt(0);
  for (int i = 0; line && i < line->fragmentCount() - 1; ++i) {
    TextEditorFragment& fragment = *line->fragmentAt(i);
    if (!fragment.attributes()) continue;
    // Attributes are interned and may be shared with other fragments, so a copy is changed and
    // interned in its turn.
    auto changed = std::make_unique<TextEditorCharAttributes>(*fragment.attributes());
    change(*changed);
    fragment.setAttributes(model.internAttributes(std::move(changed)));
  }
}

}  // namespace

void InplaceTextLines::layOut() {
  // The layouts below rely on a first line being there.
  if (session_.model->paragraphCount() == 0) return;
  const KxGiTextStyle style = measuringStyle(text);
  if (text.horizontalMode() == KxDbText::kAligned)
    layOutAligned(style);
  else if (text.horizontalMode() == KxDbText::kFit)
    layOutFitted(style);
  else
    layOutFree(style);
}

// What the drawing shows upside down hangs on the other side of that point.
void InplaceTextLines::place(double dx, double dy, double height) {
  const LineDirections along = directionsOf(text);
  // Mirroring and turning round cancel each other out, so only one of them alone puts the text
  // upside down.
  const bool isUpsideDown = text.isMirroredInY() != isTurnedRound(text);
  session_.model->mtext()->setLocation(current().position + along.x * dx +
                                       along.y * (isUpsideDown ? height - dy : dy));
}

// Each line has the height with which it reaches from one point to the other.
void InplaceTextLines::layOutAligned(const KxGiTextStyle& style) {
  TextEditor& model = *session_.model;
  const double distance = text.alignmentPoint().distanceTo(text.position());
  double firstHeight = style.textSize();
  for (const auto& paragraph : model.paragraphs()) {
    const bool isFirst = paragraph == *model.paragraphs().begin();
    KxGiTextStyle sized = style;
    sized.setTextSize(firstHeight);
    const double width = measureLine(sized, lineOf(*paragraph)).width();
    const double height = isZero(width) || isZero(distance) ? firstHeight : firstHeight * distance / width;
    sized.setTextSize(height);
    const LineExtents extents = measureLine(sized, lineOf(*paragraph));
    if (isFirst) {
      // Later lines are measured at this height and their spacing is relative to it, so the first
      // line has to come first.
      firstHeight = height;
      model.mtext()->setTextHeight(height);
      model.setDefaultHeight(height);
      place(extents.overhang(), height, height);
    } else {
      // A line twice as high as the first needs twice the spacing.
      paragraph->format.lineSpacing.factor = height / firstHeight;
    }
    changeAttributes(model, *paragraph, [&](auto& attributes) { attributes.setHeight(height); });
    // Only room in front of the ink becomes an indent. Ink that reaches out before the start can't
    // be a negative one; for the first line it moves the whole text instead.
    paragraph->format.firstIndent = std::max(extents.left, 0.0);
  }
}

// The same with the width of its characters.
void InplaceTextLines::layOutFitted(const KxGiTextStyle& style) {
  TextEditor& model = *session_.model;
  const double distance = text.alignmentPoint().distanceTo(text.position());
  for (const auto& paragraph : model.paragraphs()) {
    KxGiTextStyle sized = style;
    // Measured at a factor of 1, so that the text's own factor doesn't count twice: 20 wide and 30
    // apart gives 1.5.
    sized.setXScale(1);
    const double width = measureLine(sized, lineOf(*paragraph)).width();
    const double factor = isZero(width) || isZero(distance) ? 1 : distance / width;
    sized.setXScale(factor);
    const LineExtents extents = measureLine(sized, lineOf(*paragraph));
    changeAttributes(model, *paragraph, [&](auto& attributes) { attributes.setWidthFactor(factor); });
    paragraph->format.firstIndent = std::max(extents.left, 0.0);
    if (paragraph == *model.paragraphs().begin())
      place(extents.overhang(), style.textSize(), style.textSize());
  }
}

void InplaceTextLines::layOutFree(const KxGiTextStyle& style) {
  TextEditor& model = *session_.model;
  std::vector<LineExtents> lines;
  double overhang = 0, longest = 0;
  for (const auto& paragraph : model.paragraphs()) {
    lines.push_back(measureLine(style, lineOf(*paragraph)));
    overhang = std::min(overhang, lines.back().left);
    longest = std::max(longest, lines.back().end);
  }
  const int across = text.horizontalMode();
  const int end = text.isMirroredInX() ? KxDbText::kLeft : KxDbText::kRight;
  // The part of the free room that goes in front of a line: half for centred text, all where the
  // text ends at its point, none where it begins there. Mirroring swaps left and right.
  const double share = across != KxDbText::kLeft && across != KxDbText::kRight ? 0.5 : across == end ? 1 : 0;
  for (int i = 0; i < model.paragraphCount(); ++i) {
    const LineExtents& line = lines[static_cast<std::size_t>(i)];
    // Where nothing overhangs, a centred line that reaches to 6 beside a longest of 10 is indented
    // by 2. Taking off the overhang, which is 0 or less, keeps the indent from going negative at
    // the left.
    model.paragraphAt(i)->format.firstIndent = (longest - line.right) * share + line.left - overhang;
  }
  // Moves the frame back by the same share of the longest line, so that centred text has its
  // middle at the point and right-aligned text its end.
  place(overhang * (1 - share) - longest * share, heightAboveLocation(text, lines.front(), belowBaseline),
        style.textSize());
}
