/*
 * Keeps the measures that layout hands to a line and turns a point into a caret index. The
 * vertical axis grows upward, so the band runs from bottom() up to top_. hitTest leaves at once
 * for a point outside the band, then walks the fragments from left to right and stops at the first
 * that reaches as far as x.
 */
#include "text/model/line.h"

#include "text/model/codes.h"
#include "text/model/columns.h"
#include "text/model/tolerance.h"

TextEditorLine::~TextEditorLine() {
  if (column_) column_->removeLine(this);
}

TextEditorFragment* TextEditorLine::insertFragment(int index, std::unique_ptr<TextEditorFragment> fragment) {
  return fragments.insert(index, fragment ? std::move(fragment) : std::make_unique<TextEditorFragment>());
}

void TextEditorLine::setBounds(double left, double top, double width, double height) {
  left_ = left;
  top_ = top;
  width_ = width;
  height_ = height;
}

void TextEditorLine::setPoint1(double textTop, double textHeight) {
  textTop_ = textTop;
  textHeight_ = textHeight;
}

void TextEditorLine::setPoint2(double peakBase, double peakRise) {
  peakBase_ = peakBase;
  peakRise_ = peakRise;
}

namespace {

// The caret goes before a character when the point is left of its middle, and before anything else up to its
// end.
double lastXBefore(const TextEditorFragment& fragment) {
  // A character at 10 with an advance of 8 takes points up to 14, any other fragment up to 18.
  const double share = fragment.kind() == TextEditorFragment::kCharacter ? 0.5 : 1;
  return fragment.x() + share * fragment.advance() + kTolerance;
}

bool isBreak(const TextEditorFragment& fragment) {
  return fragment.endsParagraph() || fragment.isCharacter(kMaskBreak);
}

}  // namespace

std::optional<int> TextEditorLine::hitTest(double x, double y) const {
  if (y > top_ + kTolerance || y < bottom() - kTolerance) return {};
  if (x < left_ - kTolerance) return 0;
  // The caret can't go behind a break: of four fragments whose last is one, a point far right
  // gives 3.
  const int hittable =
      fragments.isEmpty() || !isBreak(*fragments.last()) ? fragmentCount() : fragmentCount() - 1;
  // Leads a hit inside a field back to its last caret stop: with the stop at 2 and the hit at 4,
  // two were passed and the result is 2.
  int passedOfField = 0;
  for (int i = 0; i < hittable; ++i) {
    const TextEditorFragment& fragment = *fragmentAt(i);
    if (!fragment.isPartOfField() || fragment.isCaretStop()) passedOfField = 0;
    if (lastXBefore(fragment) >= x) return i - passedOfField;
    if (fragment.isPartOfField()) ++passedOfField;
  }
  return hittable;
}
