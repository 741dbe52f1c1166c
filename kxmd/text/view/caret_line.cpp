/*
 * Places the caret at the right edge of the character before it, or at the left edge of the first
 * one when it starts a line.
 */
#include "text/view/caret_line.h"

std::optional<CaretLine> caretLineAt(const TextEditorLocation& location) {
  const TextEditorLine* line = location.getLine();
  const TextEditorFragment* fragment = line ? line->fragmentAt(std::max(location.fragment - 1, 0)) : nullptr;
  if (!fragment) return std::nullopt;
  const double x = location.fragment == 0 ? fragment->x() : fragment->x() + fragment->advance();
  return CaretLine{
      {x, line->textBottom(), location.owner->mtext()->location().z}, line->textHeight(), fragment};
}
