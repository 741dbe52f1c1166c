#include <unicode/uchar.h>

#include <bit>

#include "access/extras.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/input/keyboard.h"
#include "text/editor/session.h"
#include "text/editor/stacks.h"
#include "text/editor/undo_scope.h"
#include "text/model/codes.h"

// Fractions that are stacked as soon as the character behind them is typed.

namespace {

wchar_t characterAt(const TextEditorLocation& at) {
  const TextEditorFragment* fragment = at.getFragment();
  const bool isCharacter = fragment && fragment->kind() == TextEditorFragment::kCharacter;
  return isCharacter ? drawnCharacter(fragment->text()).value_or(L'\0') : L'\0';
}

bool isDigit(wchar_t c) { return c >= L'0' && c <= L'9'; }
bool isOfNumber(wchar_t c) { return isDigit(c) || c == L'+' || c == L'-' || c == L'.'; }
bool isSeparator(wchar_t c) { return c == L'/' || c == L'#' || c == L'^'; }
bool isColon(wchar_t c) { return c == L':' || c == L'\uFF1A'; }
bool isTimes(wchar_t c) { return c == L'x' || c == L'X' || c == L'*' || c == L'\u00D7'; }
// Right before numbers, as in C25/30, De110/75, \u00D810/15, \u03A68@100/200 and 250x600/400.
bool beginsCode(wchar_t c) {
  constexpr std::wstring_view kSigns = L"@\u2205\u2300";
  return u_hasBinaryProperty(c, UCHAR_CASED) || isTimes(c) || kSigns.find(c) != std::wstring_view::npos;
}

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

// 0 for decimals, and for what stands in years, months and numbers of plots.
int countIn(const std::wstring& number) {
  constexpr std::size_t kMostDigits = 3;
  const bool isCount =
      number[0] != L'0' && number.size() <= kMostDigits && std::all_of(number.begin(), number.end(), isDigit);
  return isCount ? std::stoi(number) : 0;
}

struct TypedFraction {
  std::wstring upper;
  std::wstring lower;
  wchar_t separator;
  TextEditorLocation start;
};

// What stands right before a place on its line. A row of more than two numbers, such as a date, is none, nor
// are scales, sizes, codes and months: 1:50/100, 40x40/60x40, C25/30 and 06/2026.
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
  if (fraction.separator == L'^') return fraction;
  const int upper = countIn(fraction.upper), lower = countIn(fraction.lower);
  const bool isOfInch = upper < lower && upper % 2 == 1 && std::has_single_bit(static_cast<unsigned>(lower));
  const bool isFraction = upper > 0 && lower > 0 && (isOfInch || !beginsCode(before));
  return isFraction ? std::optional(fraction) : std::nullopt;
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
  if (!typesWholeLines()) session_.undoStack->push(InplaceUndo::AutoStack);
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
