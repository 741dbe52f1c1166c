/*
 * Answers questions about the selection without changing it. canStack() reads the selected
 * characters as the text of a stack, with separators and escapes. The script tests share
 * allSelected(), which gives up at the first fragment that fails. The last two methods compare the
 * ends of the selection with those of a paragraph or a field.
 */
#include "text/model/text_editor.h"

// Whether the selected text can become a stack, a superscript or a subscript, or is one.

bool TextEditorSelection::canStack() const {
  // 1/2 has a separator and a count of 3, so it can stack, while a lone / has a count of 1 and
  // can't. In 1\/2 the slash is escaped and is no separator, so the answer is false.
  bool hasSeparator = false;
  bool isEscaped = false;  // by a backslash, which counts only with what follows it
  int count = 0;
  for (TextEditorLocation at = start(); at < end(); at = at.next(LineEnds::Stop)) {
    const TextEditorFragment* fragment = at.getFragment();
    if (!fragment) continue;
    // Such a code counts like a character and ends an escape. One with a stacked measurement goes
    // on to the next test and fails there, as it isn't a character.
    if (fragment->kind() == TextEditorFragment::kKeptCode && !fragment->measurementStacked) {
      count += std::exchange(isEscaped, false) ? 2 : 1;
      continue;
    }
    if (fragment->kind() != TextEditorFragment::kCharacter) return false;
    if (fragment->endsParagraph() || fragment->isCharacter(L"\n")) return false;
    const KxString text = fragment->text();
    const bool escapes = !isEscaped && text == L"\\";
    if (!isEscaped && (text == L"/" || text == L"#" || text == L"^" || text == L"~")) hasSeparator = true;
    // An escaping backslash is counted together with the character behind it, so two backslashes
    // count 2 and a single one at the very end counts nothing.
    if (!escapes) count += isEscaped ? 2 : 1;
    isEscaped = escapes;
  }
  return hasSeparator && count > 1;
}

// One step from the start has to reach the end, and line ends are skipped on the way.
bool TextEditorSelection::isSingleStack() const {
  const TextEditorFragment* fragment = start().getFragment();
  return fragment && fragment->stack() && start().next(LineEnds::Skip) == end();
}

namespace {

enum class Script { None, Super, Sub };

Script scriptOf(const TextEditorFragment& fragment) {
  const TextEditorStack* stack = fragment.stack();
  // The two isEmpty() answers are equal when both texts are filled or both are empty, and neither
  // case is a script. With 2 above and nothing below it is a superscript.
  if (!stack || stack->separator() != L'^' || stack->upper().isEmpty() == stack->lower().isEmpty())
    return Script::None;
  return stack->lower().isEmpty() ? Script::Super : Script::Sub;
}

template <typename Test>
bool allSelected(const TextEditor& editor, const TextEditorLocation& start, const TextEditorLocation& end,
                 Test test) {
  // An empty selection would otherwise pass, having no fragment that fails the test.
  if (start == end || start.paragraph != end.paragraph) return false;
  for (TextEditorLocation at = start; at < end; at = at.next(LineEnds::Skip)) {
    if (editor.isInListLabel(at)) continue;
    const TextEditorFragment* fragment = at.getFragment();
    if (!fragment || !test(*fragment)) return false;
  }
  return true;
}

}  // namespace

// Plain text and scripts may be mixed, but a fraction or a part of a field makes the answer false.
bool TextEditor::canToggleSuperSubscript() const {
  return allSelected(*this, selection_.start(), selection_.end(), [](const TextEditorFragment& fragment) {
    // A value with a fraction can't stand in another stack.
    return !fragment.isPartOfField() && !fragment.measurementStacked &&
           (!fragment.stack() || scriptOf(fragment) != Script::None);
  });
}

// Plain text among the superscripts is enough to make this false.
bool TextEditor::isSuperscriptSelected() const {
  return allSelected(*this, selection_.start(), selection_.end(),
                     [](const TextEditorFragment& fragment) { return scriptOf(fragment) == Script::Super; });
}

bool TextEditor::isSubscriptSelected() const {
  return allSelected(*this, selection_.start(), selection_.end(),
                     [](const TextEditorFragment& fragment) { return scriptOf(fragment) == Script::Sub; });
}

bool TextEditor::isParagraphFullySelected(int paragraph) const {
  const TextEditorLocation& start = selection_.start();
  const TextEditorLocation& end = selection_.end();
  // The paragraph's start is behind its list label, so a selection without the label can still be
  // a full one.
  if (start > paragraphStartLocation(paragraph)) return false;
  // A selection that ends in a later paragraph covers this one to its end, and one that ends in an
  // earlier paragraph doesn't reach it.
  if (end.paragraph != paragraph) return end.paragraph > paragraph;
  const TextEditorParagraph& selected = *paragraphAt(paragraph);
  const int lastLine = selected.lines.count() - 1;
  return end.line == lastLine ? end.fragment >= selected.lastLine()->fragmentCount() - 1
                              : end.fragment >= end.getLine()->fragmentCount();
}

bool TextEditor::isSelectionSingleField() const {
  const TextEditorLocation start = selection_.start().atFragment();
  const TextEditorFragment* fragment = start.getFragment();
  // next() leaves the first fragment and fieldEnd() passes the rest, so a field of several
  // fragments still counts as one.
  return fragment && fragment->isField() &&
         start.next(LineEnds::Skip).fieldEnd() == selection_.end().atFragment();
}
