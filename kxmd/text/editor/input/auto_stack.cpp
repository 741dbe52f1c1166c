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
bool isColon(wchar_t c) { return c == L':' || c == L'\uFF1A'; }
bool isTimes(wchar_t c) { return c == L'x' || c == L'X' || c == L'*' || c == L'\u00D7'; }

// On the same line.
TextEditorLocation placeBefore(TextEditorLocation at) {
  --at.fragment;
  return at;
}
wchar_t characterBefore(const TextEditorLocation& at) { return characterAt(placeBefore(at)); }

// A comma that belongs to a number, if a digit follows.
bool isCommaOfNumber(const TextEditorLocation& at) {
  return characterAt(at) == L',' && isDigit(characterBefore(at));
}

// In a size. Behind a fraction the sign multiplies.
bool isBehindTimes(const TextEditorLocation& at) {
  const auto skipBlank = [](const TextEditorLocation& end) {
    return characterBefore(end) == L' ' ? placeBefore(end) : end;
  };
  const TextEditorLocation sign = placeBefore(skipBlank(at));
  if (!isTimes(characterAt(sign))) return false;
  const TextEditorFragment* factor = placeBefore(skipBlank(sign)).getFragment();
  return !factor || factor->kind() != TextEditorFragment::kStack;
}

struct TypedFraction {
  std::wstring upper;
  std::wstring lower;
  wchar_t separator;
  TextEditorLocation start;
};

// What stands right before a place on its line. A row of more than two numbers, such as a date, is none, nor
// are scales and sizes: 1:50/100 and 40x40/60x40.
std::optional<TypedFraction> fractionBefore(const TextEditorLocation& end) {
  TextEditorLocation at = end;
  const auto takeNumber = [&] {
    std::wstring number;
    for (;; --at.fragment) {
      const wchar_t c = characterBefore(at);
      const bool isBeforeDigit = !number.empty() && isDigit(number.front());
      if (!isOfNumber(c) && !(isBeforeDigit && isCommaOfNumber(placeBefore(at)))) return number;
      number.insert(0, 1, c);
    }
  };

  TypedFraction fraction;
  fraction.lower = takeNumber();
  fraction.separator = characterBefore(at);
  if (fraction.lower.empty() || !isSeparator(fraction.separator)) return std::nullopt;
  --at.fragment;
  fraction.upper = takeNumber();
  fraction.start = at;
  const wchar_t before = characterBefore(at);
  if (fraction.upper.empty() || isSeparator(before) || before == L'~') return std::nullopt;
  if (isBehindTimes(at) && isTimes(characterAt(end))) return std::nullopt;
  if (isColon(before) && isDigit(characterBefore(placeBefore(at)))) return std::nullopt;
  const auto isWhole = [](const std::wstring& number) {
    return std::all_of(number.begin(), number.end(), isDigit);
  };
  if (fraction.separator != L'^' && !(isWhole(fraction.upper) && isWhole(fraction.lower)))
    return std::nullopt;
  return fraction;
}

// A blank that belongs to a size, such as 40 x 40/60 x 40, if another "x" follows.
bool isBlankOfSize(const TextEditorLocation& at) {
  const auto fraction = characterAt(at) == L' ' ? fractionBefore(at) : std::nullopt;
  return fraction && isBehindTimes(fraction->start);
}

// In a cell, where "/" divides. Wide characters of East Asian keyboards count too.
bool isFormula(const InplaceSession& session) {
  const wchar_t first = characterAt(TextEditorLocation(*session.model));
  return session.isTableCell && (first == L'=' || first == L'\uFF1D');
}

}  // namespace

void InplaceKeyboard::autoStack(bool isBehindPossibleEnd) {
  TextEditor& model = *session_.model;
  const InplaceOptions& options = session_.editor.options;
  if (!options.autoStack() || !session_.isMultilineKind() || isFormula(session_)) return;
  // Behind a paragraph's break the new one may begin with a label.
  const TextEditorLocation textStart = model.paragraphStartLocation(model.anchor().paragraph);
  const TextEditorLocation caret =
      model.anchor() == textStart ? TextEditorLocation(model, textStart.paragraph) : model.anchor();
  const TextEditorLocation typed = caret.previous(LineEnds::Skip);
  const wchar_t last = characterAt(typed);
  const TextEditorLocation before = typed.previous(LineEnds::Skip);
  const bool hasEndedBefore = isBehindPossibleEnd && ((isCommaOfNumber(before) && !isDigit(last)) ||
                                                      (isBlankOfSize(before) && !isTimes(last)));
  const bool isPossibleEnd = isCommaOfNumber(typed) || isBlankOfSize(typed);
  const bool mayGoOn = isOfNumber(last) || isSeparator(last) || last == L'~' || isPossibleEnd;
  if (mayGoOn && !hasEndedBefore) {
    if (isPossibleEnd) model.typingState = InplaceSession::kMayHaveEndedFraction;
    return;
  }
  const TextEditorLocation end = hasEndedBefore ? before : typed;
  const auto fraction = fractionBefore(end);
  if (!fraction) return;

  endFormatCopy(session_);
  session_.undoStack->push(InplaceUndo::AutoStack);
  const InplaceUndoScope scope(session_, InplaceUndoScope::FromEnd, true);
  TextEditorLocation start = fraction->start;
  if (options.removeLeading && characterBefore(start) == L' ') start = placeBefore(start);
  const TextEditorCharAttributes* attributes = fraction->start.getFragment()->attributes();
  model.setSelectionRange(start, end);
  model.deleteSelection();
  const wchar_t separator =
      fraction->separator == L'/' && !options.horizontalFraction ? L'#' : fraction->separator;
  insertStack(model, attributes, {fraction->upper, fraction->lower, separator});
  model.commitContents();
}
