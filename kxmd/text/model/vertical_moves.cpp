/*
 * Finds the location that a caret reaches by a move up or down, and leaves the one it starts from
 * unchanged. The four moves only choose the target line, and onLine then looks for the place there
 * with the same x. A page move goes to the first or last line of the whole text. At either end a
 * move returns the location itself.
 */
#include "text/model/text_editor.h"

// Caret moves that keep the horizontal position. It isn't remembered from one move to the next.

TextEditorLocation TextEditorLocation::onLine(int paragraphIndex, int lineIndex) const {
  const TextEditorFragment* at = getFragment();
  const double x = at ? at->x() : getLine()->right();
  TextEditorLocation result(*owner, paragraphIndex, lineIndex);
  const TextEditorLine& target = *result.getLine();
  // Where the hit test finds nothing, the result is the start of the line.
  result.fragment = target.hitTest(x, target.top()).value_or(0);
  return result;
}

TextEditorLocation TextEditorLocation::lineUp() const {
  if (line > 0) return onLine(paragraph, line - 1);
  if (paragraph == 0) return *this;
  return onLine(paragraph - 1, owner->paragraphAt(paragraph - 1)->lines.count() - 1);
}

TextEditorLocation TextEditorLocation::lineDown() const {
  if (!isOnLastLine()) return onLine(paragraph, line + 1);
  return paragraph < owner->paragraphCount() - 1 ? onLine(paragraph + 1, 0) : *this;
}

TextEditorLocation TextEditorLocation::pageUp() const {
  return paragraph == 0 && line == 0 ? *this : onLine(0, 0);
}

TextEditorLocation TextEditorLocation::pageDown() const {
  const int last = owner->paragraphCount() - 1;
  return paragraph == last && isOnLastLine() ? *this
                                             : onLine(last, owner->paragraphAt(last)->lines.count() - 1);
}
