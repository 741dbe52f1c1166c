/*
 * Swaps the codes in a dimension's contents for what the user sees, and back again. expand puts in
 * the measured value and a paragraph's end and remembers where they are. Once those contents are
 * laid out, markValue finds the same places among the fragments and merges the value into one of
 * them. restored uses the places to bring the codes back. They hold only for the contents expanded
 * last, so the three steps belong to one round.
 */
#include "text/editor/dimension_text.h"

#include <algorithm>

#include "strings/characters.h"
#include "text/editor/visible_text.h"
#include "text/model/codes.h"
#include "text/model/contents_text.h"

namespace {

// The place of a code such as "\X". A backslash that stands for itself begins none.
std::size_t findCode(std::wstring_view text, wchar_t letter, std::size_t from = 0) {
  // The start must be where a code can begin, since pairs are counted from there; callers go on
  // two characters behind the last find.
  for (std::size_t i = from; i + 1 < text.size(); ++i) {
    if (text[i] != L'\\') continue;
    if (text[i + 1] == letter) return i;
    // In "\\X" the first two characters are one pair, so the search goes on at the X and finds
    // nothing.
    ++i;
  }
  return text.npos;
}

int countCodes(std::wstring_view text, wchar_t letter) {
  int count = 0;
  for (std::size_t at = 0; (at = findCode(text, letter, at)) != text.npos; at += 2) ++count;
  return count;
}

// Whether the text ends inside the code of a stack.
bool endsInStack(std::wstring_view text) {
  std::size_t last = text.npos;
  for (std::size_t at = 0; (at = findCode(text, L'S', at)) != text.npos; at += 2) last = at;
  // A stack's code ends with a semicolon, so "\S1/" is still open and "\S1/2;" is not.
  return last != text.npos && text.find(L';', last) == text.npos;
}

void passField(TextEditorLocation& location) {
  const TextEditorFragment* passed = location.getFragment();
  location = location.next(LineEnds::Skip);
  // A field is laid out as a head and its continuations, which are passed together; from another
  // kind of fragment it is a single step.
  if (!passed || passed->kind() != TextEditorFragment::kFieldHead) return;
  while (location.getFragment() && location.getFragment()->kind() == TextEditorFragment::kFieldContinuation)
    location = location.next(LineEnds::Skip);
}

// How many characters of the contents the next item takes, and whether a fragment stands for it.
struct Item {
  std::size_t length;
  enum { Nothing, Fragment, Field } shown;
};

Item percentItem(std::wstring_view text) {
  constexpr std::wstring_view kCodes = L"%CDPcdp";
  if (text.size() > 2 && text[1] == L'%' && kCodes.find(text[2]) != kCodes.npos) return {3, Item::Fragment};
  // A field's placeholder runs from "%<" to the next percent sign; without one, the first sign
  // stands for itself.
  const std::size_t end = text.size() > 1 && text[1] == L'<' ? text.find(L'%', 1) : text.npos;
  return end == text.npos ? Item{1, Item::Fragment} : Item{end + 1, Item::Field};
}

Item codeItem(std::wstring_view text) {
  constexpr std::wstring_view kSwitches = L"KLOklo", kCharacters = L"NPX\\t{}~";
  // A lone backslash gets length 2 as well; advanceOverContents cuts that to what is left.
  if (text.size() < 2 || kSwitches.find(text[1]) != kSwitches.npos) return {2, Item::Nothing};
  if (kCharacters.find(text[1]) != kCharacters.npos) return {2, Item::Fragment};
  // "\H2.5;" takes 6 characters and shows nothing, while "\S1/2;" takes 6 and shows one fragment.
  // Without a semicolon the code runs to the end of the text.
  const std::size_t end = std::min(text.find(L';'), text.size() - 1);
  return {end + 1, text[1] == L'S' ? Item::Fragment : Item::Nothing};
}

// Moves over the fragments that stand for the contents.
void advanceOverContents(std::wstring_view contents, TextEditorLocation& location) {
  while (!contents.empty()) {
    const wchar_t first = contents[0];
    const Item item = first == L'%'                    ? percentItem(contents)
                      : first == L'\\'                 ? codeItem(contents)
                      : first == L'{' || first == L'}' ? Item{1, Item::Nothing}
                                                       : Item{1, Item::Fragment};
    if (item.shown == Item::Field) passField(location);
    if (item.shown == Item::Fragment) location = location.next(LineEnds::Skip);
    contents.remove_prefix(std::min(item.length, contents.size()));
  }
}

bool markInStack(TextEditorStack& stack, const KxString& value) {
  stack.holdsMeasurement = false;
  for (const bool isUpper : {true, false}) {
    // The upper part is tried first, and only one of the two gets the mark even if the value
    // stands in both.
    std::wstring text((isUpper ? stack.upper() : stack.lower()).view());
    const std::size_t at = text.find(value.view());
    if (at == text.npos) continue;
    text.replace(at, value.view().size(), kMeasurementMark);
    isUpper ? stack.setUpper(text) : stack.setLower(text);
    stack.holdsMeasurement = true;
    return true;
  }
  return false;
}

// The mark takes the place of all that the value is drawn with, and the font of its digits.
void growOver(TextEditor& model, TextEditorFragment& mark, const TextEditorFragment& part,
              bool isFirstDigit) {
  if (part.stack()) mark.measurementStacked = true;
  if (isFirstDigit && part.attributes() && mark.attributes() &&
      !text::equalNoCase(part.attributes()->font().view(), mark.attributes()->font().view())) {
    TextEditorCharAttributes attributes = *mark.attributes();
    attributes.setFontOf(*part.attributes());
    mark.setAttributes(model.addAttributes(attributes));
  }
  const double left = std::min(mark.x(), part.x());
  const double right = std::max(mark.x() + mark.advance(), part.x() + part.advance());
  mark.setExtents(left, right - left, std::max(mark.height(), part.height()));
}

}  // namespace

KxString InplaceDimensionText::partAboveLine() const {
  const std::wstring_view value = measured.view();
  return value.substr(0, findCode(value, L'X'));
}

void InplaceDimensionText::expand(KxString& contents, bool cutAtLine) {
  std::wstring expanded(contents.view());
  const KxString value = cutAtLine ? partAboveLine() : measured;
  const std::size_t at = value.isEmpty() ? expanded.npos : expanded.find(kMeasurementMark);
  // The exchange comes first in the condition, so the flag is cleared even when there is no mark.
  // If it was set, the value still goes in below, but with -1 as its place it is plain text that
  // restored leaves alone.
  valuePosition = std::exchange(becomesText, false) || at == expanded.npos ? -1 : static_cast<int>(at);
  if (at != expanded.npos) expanded.replace(at, 2, value.view());
  // Searched after the value is in, since that can bring a "\X" of its own. "a\Pb\Xc" gives
  // linePosition 1, and P for X keeps the length, so valuePosition stays right.
  const std::size_t line = findCode(expanded, L'X');
  linePosition = line == expanded.npos ? -1 : countCodes(std::wstring_view(expanded).substr(0, line), L'P');
  if (line != expanded.npos) {
    expanded[line + 1] = L'P';
    if (line + 2 == expanded.size()) expanded += kParagraphBreak;
  }
  contents = expanded;
}

void InplaceDimensionText::markLine(TextEditor& model) {
  // With too few paragraphs there is no end to stand for the line, and -1 keeps restored from
  // turning another one into it.
  if (linePosition >= model.paragraphCount()) linePosition = -1;
  if (linePosition < 0) return;
  TextEditorLocation end(model, linePosition);
  while (const TextEditorFragment* fragment = end.getFragment()) {
    if (fragment->endsParagraph()) break;
    end = end.next(LineEnds::Skip);
  }
  if (TextEditorFragment* fragment = end.getFragment()) fragment->setText(kMaskBreak);
}

void InplaceDimensionText::markValue(TextEditor& model) {
  markLine(model);
  if (valuePosition < 0) return;
  const KxString contents = rawContents(*model.mtext());
  const std::wstring_view before = contents.view().substr(0, static_cast<std::size_t>(valuePosition));
  TextEditorLocation start = model.startLocation();
  advanceOverContents(before, start);
  if (endsInStack(before)) {
    // advanceOverContents took the open stack as one whole fragment, so the stack lies just before
    // start.
    const TextEditorFragment* stack = start.previous(LineEnds::Skip).getFragment();
    if (stack && stack->stack()) markInStack(*stack->stack(), partAboveLine());
    return;
  }
  TextEditorFragment* mark = start.getFragment();
  if (!mark || mark->endsParagraph()) return;
  TextEditorLocation end = start;
  advanceOverContents(partAboveLine().view(), end);
  const TextEditorLocation behind = start.next(LineEnds::Skip);
  const auto isDigit = [](const TextEditorFragment& f) {
    return !f.text().isEmpty() && text::isDigit(f.text().view()[0]);
  };
  bool hasDigit = isDigit(*mark);
  mark->measurementStacked = mark->stack() != nullptr;
  // With the value "25.0" the first fragment becomes the mark, and the three behind it are
  // absorbed here and deleted below.
  for (TextEditorLocation at = behind; at < end; at = at.next(LineEnds::Skip)) {
    const TextEditorFragment* part = at.getFragment();
    if (!part) continue;
    growOver(model, *mark, *part, !hasDigit && isDigit(*part));
    hasDigit = hasDigit || isDigit(*part);
  }
  mark->setText(kMeasurementMark);
  mark->setKind(TextEditorFragment::kKeptCode);
  if (!(behind < end)) return;
  // Deleting works on the selection, so the user's own is kept aside and set again afterwards.
  const TextEditorLocation anchor = model.anchor(), active = model.active();
  model.setSelectionRange(behind, end);
  model.deleteSelection();
  model.setSelectionRange(anchor, active);
}

KxString InplaceDimensionText::restored(const KxString& contents, int fieldCount) const {
  std::wstring text(contents.view());
  if (linePosition >= 0) {
    std::size_t at = findCode(text, L'P');
    for (int i = 0; i < linePosition && at != text.npos; ++i) at = findCode(text, L'P', at + 2);
    if (at != text.npos) text[at + 1] = L'X';
  }
  if (valuePosition >= 0 && static_cast<std::size_t>(valuePosition) <= text.size()) {
    const std::size_t at = static_cast<std::size_t>(valuePosition);
    const auto standsThere = [&](const KxString& value) {
      return text.compare(at, value.view().size(), value.view()) == 0;
    };
    // The whole value is tried first. It can contain "\X", which matches only because the line's
    // code was put back above.
    const KxString value = standsThere(measured) ? measured : partAboveLine();
    if (standsThere(value)) text.replace(at, value.view().size(), kMeasurementMark);
  }
  return unescapePercentSigns(text, fieldCount);
}
