#include "text/editor/inplace_editor.h"
#include "text/editor/input/keyboard.h"
#include "text/editor/session.h"
#include "text/editor/stacks.h"
#include "text/editor/undo_scope.h"

// Fractions that are stacked as soon as the character behind them is typed.

namespace {

// The single character of a fragment, or none.
wchar_t characterAt(const TextEditorLocation& at) {
  const TextEditorFragment* fragment = at.getFragment();
  if (!fragment || fragment->kind() != TextEditorFragment::kCharacter) return L'\0';
  const KxString text = fragment->text();
  return text.length() == 1 ? text.view().front() : L'\0';
}

bool isDigit(wchar_t c) { return c >= L'0' && c <= L'9'; }
bool isOfNumber(wchar_t c) { return isDigit(c) || c == L'+' || c == L'-' || c == L'.'; }
bool isSeparator(wchar_t c) { return c == L'/' || c == L'#' || c == L'^'; }

struct TypedFraction {
  std::wstring upper;
  std::wstring lower;
  wchar_t separator;
  TextEditorLocation start;
};

// What stands right before a place on its line. A row of more than two numbers, such as a date, is none.
std::optional<TypedFraction> fractionBefore(const TextEditorLocation& end) {
  TextEditorLocation at = end;
  const auto takeNumber = [&] {
    std::wstring number;
    while (at.fragment > 0) {
      TextEditorLocation before = at;
      --before.fragment;
      const wchar_t c = characterAt(before);
      if (!isOfNumber(c)) break;
      number.insert(0, 1, c);
      at = before;
    }
    return number;
  };
  const auto characterBefore = [&] {
    TextEditorLocation before = at;
    --before.fragment;
    return at.fragment > 0 ? characterAt(before) : L'\0';
  };

  TypedFraction fraction;
  fraction.lower = takeNumber();
  fraction.separator = characterBefore();
  if (fraction.lower.empty() || !isSeparator(fraction.separator)) return std::nullopt;
  --at.fragment;
  fraction.upper = takeNumber();
  const wchar_t before = characterBefore();
  if (fraction.upper.empty() || isSeparator(before) || before == L'~') return std::nullopt;
  const auto isWhole = [](const std::wstring& number) {
    return std::all_of(number.begin(), number.end(), isDigit);
  };
  if (fraction.separator != L'^' && !(isWhole(fraction.upper) && isWhole(fraction.lower)))
    return std::nullopt;
  fraction.start = at;
  return fraction;
}

// In a cell, where "/" divides. Wide characters of East Asian keyboards count too.
bool isFormula(const InplaceSession& session) {
  const wchar_t first = characterAt(TextEditorLocation(*session.model));
  return session.isTableCell && (first == L'=' || first == L'\uFF1D');
}

}  // namespace

void InplaceKeyboard::autoStack() {
  TextEditor& model = *session_.model;
  const InplaceOptions& options = session_.editor.options;
  if (!options.autoStack() || !session_.isMultilineKind() || isFormula(session_)) return;
  // Behind a paragraph's break the new one may begin with a label.
  const TextEditorLocation textStart = model.paragraphStartLocation(model.anchor().paragraph);
  const TextEditorLocation caret =
      model.anchor() == textStart ? TextEditorLocation(model, textStart.paragraph) : model.anchor();
  const TextEditorLocation typed = caret.previous(LineEnds::Skip);
  const wchar_t last = characterAt(typed);
  if (isOfNumber(last) || isSeparator(last) || last == L'~') return;
  auto fraction = fractionBefore(typed);
  if (!fraction) return;

  endFormatCopy(session_);
  session_.undoStack->push(InplaceUndo::AutoStack);
  const InplaceUndoScope scope(session_, InplaceUndoScope::FromEnd, true);
  TextEditorLocation start = fraction->start;
  if (options.removeLeading && start.fragment > 0) {
    TextEditorLocation before = start;
    --before.fragment;
    if (characterAt(before) == L' ') start = before;
  }
  const TextEditorCharAttributes* attributes = fraction->start.getFragment()->attributes();
  model.setSelectionRange(start, typed);
  model.deleteSelection();
  const wchar_t separator =
      fraction->separator == L'/' && !options.horizontalFraction ? L'#' : fraction->separator;
  insertStack(model, attributes, {fraction->upper, fraction->lower, separator});
  model.commitContents();
}
