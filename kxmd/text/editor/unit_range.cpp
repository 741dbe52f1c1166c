/*
 * Decides by the kind of the fragment at the place, and for a stack also by how far x lies into
 * its advance, whether a click gives an empty range or a whole field or stack.
 */
#include "text/editor/unit_range.h"

#include "text/model/text_editor.h"
#include "text/model/tolerance.h"

WordRange unitRangeAt(double x, const TextEditorLocation& place) {
  constexpr int kSides = 5;  // a fifth of a stack belongs to the place beside it
  const TextEditorFragment* fragment = place.getFragment();
  if (!fragment) {  // behind a wrapped line
    const TextEditorLocation next = place.next(LineEnds::Skip);
    const TextEditorFragment* behind = next.getFragment();
    if (!behind || behind->kind() != TextEditorFragment::kFieldContinuation) return {place, place};
    return {next.fieldStart(), next.fieldEnd()};
  }
  if (fragment->kind() == TextEditorFragment::kFieldContinuation)
    return {place.fieldStart(), place.fieldEnd()};
  if (fragment->kind() == TextEditorFragment::kCharacter || x < fragment->x() - kTolerance)
    return {place, place};
  if (fragment->kind() == TextEditorFragment::kFieldHead) return {place, place.fieldEnd()};
  const TextEditorLocation behind = place.next(LineEnds::Stop);
  // With x 10 and an advance of 5 a side is 1: clicks up to 11 give the place before the stack,
  // from 14 the place behind it, and those between select it.
  const double side = fragment->advance() / kSides;
  if (x <= fragment->x() + side + kTolerance) return {place, place};
  if (x >= fragment->x() + fragment->advance() - side - kTolerance) return {behind, behind};
  return {place, behind};
}
