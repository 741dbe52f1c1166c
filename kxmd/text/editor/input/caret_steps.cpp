/*
 * Moves a place off fields, word interiors and list labels; a place that needs no correction comes
 * back unchanged, so callers can chain these functions.
 */
#include "text/editor/input/caret_steps.h"

#include "text/model/text_editor.h"

namespace {

TextEditorLocation step(const TextEditorLocation& from, CaretWay way) {
  return way == CaretWay::On ? from.next(LineEnds::Skip) : from.previous(LineEnds::Skip);
}

}  // namespace

TextEditorLocation skipFieldContinuation(const TextEditorLocation& from, CaretWay way) {
  const TextEditorLocation inField = from.atFragment();
  const TextEditorFragment* behind = inField.getFragment();
  if (!behind || behind->kind() != TextEditorFragment::kFieldContinuation) return from;
  return way == CaretWay::On ? inField.fieldEnd() : inField.fieldStart();
}

// A place that is already a caret stop is returned as it is, so the caller has to take one step
// first to get to another word.
TextEditorLocation moveToWordStop(const TextEditorLocation& from, CaretWay way) {
  TextEditorLocation at = from;
  for (const TextEditorFragment* behind = at.atFragment().getFragment(); behind && !behind->isCaretStop();
       behind = at.getFragment()) {
    const TextEditorLocation next = step(at, way);
    // At an end of the text a step leads nowhere, and without this the loop would not finish.
    if (next == at) break;
    at = next;
  }
  return at;
}

TextEditorLocation skipListLabel(const TextEditorLocation& from, CaretWay way) {
  const TextEditorLocation start = from.owner->paragraphStartLocation(from.paragraph);
  if (from >= start) return from;
  // The first paragraph has none above it, so even on the way back the caret stays behind its
  // label.
  return way == CaretWay::On || from.paragraph == 0
             ? start
             : TextEditorLocation(*from.owner, from.paragraph).previous(LineEnds::Skip);
}
