#include "text/editor/input/caret_steps.h"

#include "text/model/text_editor.h"

namespace {

// The fragment at the place, or behind the end of a wrapped line.
const TextEditorFragment* fragmentBehind(const TextEditorLocation& at) {
  const TextEditorFragment* fragment = at.getFragment();
  return fragment ? fragment : at.next(LineEnds::Skip).getFragment();
}

TextEditorLocation step(const TextEditorLocation& from, CaretWay way) {
  return way == CaretWay::On ? from.next(LineEnds::Skip) : from.previous(LineEnds::Skip);
}

}  // namespace

TextEditorLocation skipFieldContinuation(const TextEditorLocation& from, CaretWay way) {
  const TextEditorFragment* behind = fragmentBehind(from);
  if (!behind || behind->kind() != TextEditorFragment::kFieldContinuation) return from;
  const TextEditorLocation inField = from.getFragment() ? from : from.next(LineEnds::Skip);
  return way == CaretWay::On ? inField.fieldEnd() : inField.fieldStart();
}

TextEditorLocation moveToWordStop(const TextEditorLocation& from, CaretWay way) {
  TextEditorLocation at = from;
  for (const TextEditorFragment* behind = fragmentBehind(at); behind && !behind->isCaretStop();
       behind = at.getFragment()) {
    const TextEditorLocation next = step(at, way);
    if (next == at) break;
    at = next;
  }
  return at;
}

TextEditorLocation skipListLabel(const TextEditorLocation& from, CaretWay way) {
  const TextEditorLocation start = from.owner->paragraphStartLocation(from.paragraph);
  if (from >= start) return from;
  return way == CaretWay::On || from.paragraph == 0
             ? start
             : TextEditorLocation(*from.owner, from.paragraph).previous(LineEnds::Skip);
}
