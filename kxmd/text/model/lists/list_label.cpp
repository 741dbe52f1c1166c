/*
 * Turns a paragraph's list state into label fragments at the front of its first line, takes them
 * out again, and renews their look. Building makes one fragment for each character and one for the
 * closing tab. Removal relies on the stored labelLength, while refreshing counts the characters of
 * each level's text, so both depend on the label matching the state.
 */
#include "text/model/codes.h"
#include "text/model/text_editor.h"

// The characters of list labels, which stand in the text in front of what the user wrote.

const TextEditorCharAttributes* TextEditorParagraph::textAttributes() const {
  for (const auto& line : lines)
    if (const TextEditorFragment* first = line->fragmentAt(0)) return first->attributes();
  return owner_.firstInternedAttributes();
}

void TextEditorParagraph::buildListLabel() {
  // Read before anything is inserted, because afterwards the first fragment would be part of the
  // label.
  const TextEditorCharAttributes* text = textAttributes();
  if (lines.isEmpty() || !listState.isInList() || !text) return;
  int position = 0;
  const auto insert = [&](const KxString& character, const TextEditorCharAttributes* attributes) {
    lineAt(0)->insertFragment(position++, std::make_unique<TextEditorFragment>(character, attributes));
  };
  const TextEditorCharAttributes* attributes = nullptr;
  const ListLevels& levels = listState.levels;
  for (int level = 0; level < listState.depth; ++level) {
    attributes = owner_.addAttributes(levels[level].labelAttributes(*text));
    const KxString label = listState.labelText(level);
    for (const wchar_t character : label.view())
      insert(character == L'%' ? KxString(kPercentSign) : KxString(std::wstring(1, character)), attributes);
  }
  insert(L"\t", attributes);
}

// Needs the state that the label was built from, so call it before the state is reset. A label may
// have wrapped: with labelLength 5 and three fragments on the first line, two more go from the
// second, and the emptied first line is dropped. One line stays even if it is empty.
void TextEditorParagraph::removeListLabelFragments() {
  if (!listState.isInList()) return;
  int left = listState.labelLength;
  for (int i = 0; i < lines.count() && left > 0; ++i) {
    const int removed = std::min(left, lineAt(i)->fragmentCount());
    lineAt(i)->fragments.remove(0, removed);
    left -= removed;
  }
  while (lines.count() > 1 && lineAt(0)->fragments.isEmpty()) lines.remove(0);
}

void TextEditor::refreshListLabelAttributes(int paragraph) {
  ListNumberingState& state = paragraphAt(paragraph)->listState;
  const TextEditorFragment* text = paragraphStartLocation(paragraph).getFragment();
  if (!state.isInList() || !text || !text->attributes()) return;
  TextEditorLocation label(*this, paragraph);
  const auto give = [&](const TextEditorCharAttributes* attributes) {
    if (TextEditorFragment* fragment = label.getFragment()) fragment->setAttributes(attributes);
    label = label.next(LineEnds::Skip);
  };
  const TextEditorCharAttributes* attributes = nullptr;
  for (int i = 0; i < state.depth; ++i) {
    ListLevelFormat& level = state.levels[i];
    attributes = addAttributes(level.labelAttributes(*text->attributes()));
    level.attributes.initFromText(*attributes, *text->attributes());
    // The walk advances one fragment per character, so "1.2." gives two fragments to each level.
    // The tab then gets the deepest level's attributes.
    for (int n = state.labelText(i).length(); n > 0; --n) give(attributes);
  }
  give(attributes);
}
