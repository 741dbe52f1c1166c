/*
 * Changes a paragraph format for all items that share a list and a depth with the given paragraph.
 * The setters end in changeAcrossLevel, which collects those items and replaces the value where it
 * is the same as the given paragraph's. For a paragraph that is no item they do nothing.
 */
#include "text/model/lists/numbering.h"
#include "text/model/text_editor.h"
#include "text/model/tolerance.h"

// Paragraph formats that a whole level of a list has in common.

std::vector<int> TextEditorNumbering::collectLevelParagraphs(int paragraph) const {
  std::vector<int> level;
  for (int item = 0; isItem(paragraph) && item < editor_.paragraphCount(); ++item)
    if (stateAt(item).list == stateAt(paragraph).list && stateAt(item).depth == stateAt(paragraph).depth)
      level.push_back(item);
  return level;
}

template <typename Value>
void TextEditorNumbering::changeAcrossLevel(int paragraph, Value TextEditorParagraphFormat::*member,
                                            const Value& value) {
  const std::vector<int> level = collectLevelParagraphs(paragraph);
  if (level.empty()) return;
  // A copy, because the paragraph is in the level itself and its value changes during the loop.
  const Value before = editor_.paragraphAt(paragraph)->format.*member;
  for (const int item : level) {
    Value& present = editor_.paragraphAt(item)->format.*member;
    // Items that were set apart keep their value: with indents of 36, 36 and 50, setting the first
    // to 40 gives 40, 40 and 50.
    if (isSame(present, before)) present = value;
  }
}

void TextEditorNumbering::setIndentAcrossLevel(int paragraph, double TextEditorParagraphFormat::*indent,
                                               double value) {
  changeAcrossLevel(paragraph, indent, value);
}

void TextEditorNumbering::setTabStopsAcrossLevel(int paragraph, const TextEditorTabStops& tabStops) {
  changeAcrossLevel(paragraph, &TextEditorParagraphFormat::tabStops, tabStops);
}

void TextEditorNumbering::setTabStopAcrossLevel(int paragraph, double position, unsigned type) {
  if (!isItem(paragraph)) return;
  // Built apart from the paragraph's own stops, which changeAcrossLevel still needs unchanged to
  // compare the other items with.
  TextEditorTabStops changed;
  changed.add(position, type);  // in place of one that is there
  for (const TextEditorTabStop& stop : editor_.paragraphAt(paragraph)->format.tabStops)
    changed.add(stop.position, stop.type);
  setTabStopsAcrossLevel(paragraph, changed);
}

void TextEditorNumbering::setLineSpacingAcrossLevel(int paragraph, const TextEditorLineSpacing& spacing) {
  changeAcrossLevel(paragraph, &TextEditorParagraphFormat::lineSpacing, spacing);
}
