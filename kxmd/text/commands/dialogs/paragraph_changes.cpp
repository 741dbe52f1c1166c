/*
 * Writes recorded changes into the format of a paragraph and leaves whatever has no recorded value
 * as it was. Tab stops are replayed in the order of the edits, because a later change may concern
 * the same position as an earlier one.
 */
#include "text/commands/dialogs/paragraph_changes.h"

#include "text/model/tolerance.h"

namespace {

void change(TextEditorTabStops& stops, const TabStopChange& change) {
  TextEditorTabStops changed;
  for (const TextEditorTabStop& stop : stops)
    if (!isSame(stop.position, change.position)) changed.add(stop.position, stop.type);
  if (change.type) changed.add(change.position, *change.type);
  stops = changed;
}

}  // namespace

void ParagraphChanges::applyTo(TextEditorParagraphFormat& format) const {
  for (std::size_t i = 0; i < kLengths.size(); ++i)
    format.*kLengths[i] = lengths[i].value_or(format.*kLengths[i]);
  format.alignment = alignment.value_or(format.alignment);
  // Switching off clears the style alone, so the paragraph keeps its own factor.
  if (lineSpacing && lineSpacing->style == 0)
    format.lineSpacing.style = 0;
  else
    format.lineSpacing = lineSpacing.value_or(format.lineSpacing);
  for (const TabStopChange& stop : tabStops) change(format.tabStops, stop);
}
