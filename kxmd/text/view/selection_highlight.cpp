/*
 * Fills a blue band for each line that the selection touches. draw() puts the two ends of the
 * selection in order, walks the paragraphs and lines between them and finds the fragments covered
 * in each; lineBand() turns those into a box. Whether the fill is see-through is settled when the
 * object is built, from the state of the surface then.
 */
#include "text/view/selection_highlight.h"

#include "kxcore/drawing_view.h"
#include "text/editor/session.h"
#include "text/model/tolerance.h"
#include "text/view/shapes.h"

namespace {

constexpr KxCmEntityColor kSelectionBlue = rgbColor(0x103E70);

// What is selected can be seen under its mark in views that draw at their own time, and in those for solids.
bool showsThrough(IKstxDrawingSurface* surface) {
  const auto* view = surface ? dynamic_cast<const KxGsViewEx*>(surface->gsView()) : nullptr;
  return surface && (surface->hasPendingRedraw() || (view && view->mode() != 0));
}

struct Band {
  double top;
  double height;
};

// The top reaches at least a text height above peakBase(), and the height grows by as much as the
// top lies above textTop(): top 3, textTop 2.5 and height 3 give 3.5.
Band bandOfOnlyLine(const TextEditorLine& line, double textHeight) {
  const double top = std::max(line.top(), std::max(textHeight, line.peakRise()) + line.peakBase());
  return {top, std::max(line.height(), line.height() + top - line.textTop())};
}

// Stacks may reach over and under the letters beside them.
Band bandWithStacks(const TextEditorLine& line) {
  Band band{line.top(), std::max(line.textHeight(), line.height())};
  if (line.fragmentAt(0)->stack()) return band;
  double highest = 0;
  for (const auto& fragment : line.fragments) {
    const TextEditorStack* stack = fragment->stack();
    if (!stack) continue;
    highest = std::max(highest, stack->value3());
    if (stack->alignment() == 0) band.top = std::max(band.top, highest + line.peakBase());
    // Alignment 1 raises the top by half of what the stack exceeds the text: 3 against 2 adds 0.5
    // to the line's top. It leaves the height alone.
    if (stack->alignment() == 1 && !isZero(stack->value1()) && !isZero(stack->value2()))
      band.top = std::max(band.top, line.top() + (stack->value3() - line.textHeight()) / 2);
    if (stack->alignment() != 1) band.height = std::max(band.height, highest);
  }
  return band;
}

}  // namespace

InplaceSelection::InplaceSelection(InplaceSession& edit)
    : TransientObject(edit), isTranslucent_(showsThrough(surface)) {}

ShapeBox InplaceSelection::lineBand(const TextEditorLine& line, int from, int to) const {
  const TextEditorFragment& first = *line.fragmentAt(from);
  // The index to is that of the fragment after the last selected one. Where there is none, the
  // band ends behind the line's last fragment.
  const TextEditorFragment* behind = line.fragmentAt(to);
  const TextEditorFragment& last = behind ? *behind : *line.fragments.last();
  const double right = behind ? last.x() : last.x() + last.advance();
  const Band band = session.kind == InplaceSession::SingleLine
                        ? bandOfOnlyLine(line, session.model->mtext()->textHeight())
                        : bandWithStacks(line);
  return {{first.x(), band.top, session.model->columns().column(0)->frame.origin.z},
          std::max(right - first.x(), first.advance()),
          band.height};
}

void InplaceSelection::draw(KxGiViewportDraw& view) {
  constexpr double kHalf = 0.5;
  const TextEditor& model = *session.model;
  if (!visible || model.isSelectionEmpty()) return;
  const auto [start, end] = std::minmax(model.anchor(), model.active());
  if (!start.isInsideText() || !end.getParagraph()) return;
  KxGiSubEntityTraits& traits = view.subEntityTraits();
  traits.setFillType(kKxGiFillAlways);
  traits.setTrueColor(kSelectionBlue);
  if (isTranslucent_) traits.setTransparency(kHalf);
  for (int p = start.paragraph; p <= end.paragraph; ++p) {
    const TextEditorLocation text = model.paragraphStartLocation(p);  // labels aren't selected
    // A paragraph after the first starts at its own text, since start lies before it. If the
    // selection ends inside a label, both become the text's start and the paragraph gets no band.
    const TextEditorLocation from = std::max(start, text), to = std::max(end, text);
    const TextEditorParagraph& paragraph = *model.paragraphAt(p);
    const int lastLine = p == end.paragraph ? to.line : paragraph.lines.count() - 1;
    for (int l = from.line; l <= lastLine; ++l) {
      const TextEditorLine* line = paragraph.lineAt(l);
      if (!line) break;
      const int first = l == from.line ? from.fragment : 0;
      const int behind = p == end.paragraph && l == to.line ? to.fragment : line->fragmentCount();
      if (first < behind && line->fragmentAt(first)) fillBox(view.geometry(), lineBand(*line, first, behind));
    }
  }
}
