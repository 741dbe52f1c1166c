/*
 * Translates between points, lines and paragraphs on one side and the editor's locations on the
 * other. A point goes from locationFromPoint, which chooses the column, to hitTestColumn, which
 * chooses the line and asks findLine for its location. The other functions find where a paragraph
 * or the text begins and ends, and keep a list label apart from the paragraph's own text.
 */
#include "text/model/text_editor.h"
#include "text/model/tolerance.h"

// Places in the text: ends, lines, points.

TextEditorLocation TextEditor::lastParagraphEnd() const {
  // With no paragraph to be had, the start stands in for the end. Otherwise the result is the last
  // fragment itself, not a place behind it.
  const int paragraph = paragraphCount() - 1;
  const TextEditorParagraph* last = paragraphAt(paragraph);
  if (!last) return startLocation();
  return TextEditorLocation(*this, paragraph, last->lines.count() - 1, last->lastLine()->fragmentCount() - 1);
}

// The paragraph must exist, as it is used unchecked.
TextEditorLocation TextEditor::paragraphStartLocation(int paragraph) const {
  TextEditorLocation result(*this, paragraph);
  const ListNumberingState& state = paragraphAt(paragraph)->listState;
  if (!state.isInList()) return result;
  for (int i = 0; i < state.labelLength; ++i) result = result.next(LineEnds::Skip);
  return result;
}

// A list item with nothing but its label counts as empty.
bool TextEditor::isParagraphEmpty(int paragraph) const {
  const TextEditorFragment* first = paragraphStartLocation(paragraph).getFragment();
  return !first || first->endsParagraph();
}

bool TextEditor::isInListLabel(const TextEditorLocation& location) const {
  return location.getParagraph()->listState.isInList() &&
         location < paragraphStartLocation(location.paragraph);
}

std::optional<TextEditorLocation> TextEditor::findLine(const TextEditorLine* line) const {
  for (int paragraph = 0; paragraph < paragraphCount(); ++paragraph)
    if (const int found = paragraphAt(paragraph)->lines.find(line); found >= 0)
      return TextEditorLocation(*this, paragraph, found);
  return {};
}

bool TextEditor::isPointInColumns(const KxGePoint3d& point) const {
  for (int i = 0; i < columns_.count(); ++i)
    if (columns_.column(i)->extents.contains(point.x, point.y)) return true;
  return false;
}

std::optional<TextEditorLocation> TextEditor::hitTestColumn(double x, double y,
                                                            const TextEditorColumn& column) const {
  const auto hit = [&](const TextEditorLine* line, double height) {
    const std::optional<int> fragment = line->hitTest(x, height);
    std::optional<TextEditorLocation> location = fragment ? findLine(line) : std::nullopt;
    if (location) location->fragment = *fragment;
    return location;
  };
  const std::vector<TextEditorLine*>& lines = column.lines();
  if (lines.empty()) return {};
  // Heights grow upward. Above the first line or below the last one the point is tested at that
  // line's top, so that it can still hit text.
  if (y > lines.front()->top() + kTolerance) return hit(lines.front(), lines.front()->top());
  if (y < lines.back()->bottom() - kTolerance) return hit(lines.back(), lines.back()->top());
  for (const TextEditorLine* line : lines)
    if (const auto location = hit(line, y)) return location;
  return {};
}

std::optional<TextEditorLocation> TextEditor::locationFromPoint(double x, double y) const {
  if (columns_.count() == 0) return {};
  int hit = 0;
  if (mtext_->getColumnType() != KxDbMText::kNoColumns) {
    // If one column ends at 10 and the next begins at 12, the border is 11: x = 10.5 stays in the
    // first, x = 11 goes to the second.
    const auto middleOfGutter = [&](int i) {
      return (columns_.column(i)->frame.right() + columns_.column(i + 1)->frame.origin.x) * 0.5;
    };
    while (hit < columns_.count() - 1 && middleOfGutter(hit) - kTolerance <= x) ++hit;
  }
  return hitTestColumn(x, y, *columns_.column(hit));
}
