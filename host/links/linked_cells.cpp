/*
 * Moves texts and numbers between a linked range of a table and the sheet behind it. Everything
 * goes through forEach, which pairs each visible cell with its place in the sheet, taking moved
 * rows into account. Filling turns the sheet's text into a cell value that keeps the cell's font
 * codes, type and format. Looking for differences goes the other way: a copy of the table is
 * filled from the sheet and compared with the real one, so that what formats and types do to a
 * value isn't taken for a change.
 */
#include "host/links/linked_cells.h"

#include <cmath>

#include "host/kxdb/cell_values.h"
#include "host/kxdb/doubtful_numbers.h"
#include "host/kxdb/fields/formula_fields.h"
#include "host/kxdb/number_signs.h"
#include "host/kxdb/typed_numbers.h"
#include "host/kxdb/value_format.h"
#include "host/text/escaped_text.h"
#include "kxcore/extras.h"
#include "kxdb/mtext.h"
#include "kxdb/mtext_codes.h"

namespace {

// Each line is escaped by itself and the breaks are put in afterwards, as escaping would otherwise
// spoil them: "a\nb" becomes a, a paragraph break and b.
std::wstring asContents(std::wstring_view text) {
  std::wstring contents;
  for (;;) {
    const std::size_t end = text.find(L'\n');
    contents += escapedForContents(text.substr(0, end));
    if (end == text.npos) return contents;
    contents += KxDbMText::paragraphBreak;
    text.remove_prefix(end + 1);
  }
}

// The codes that contents begin with, and the ends of the groups that they open.
std::pair<std::wstring, std::wstring> codesAround(std::wstring_view contents) {
  // Stops at the first part that is neither a format nor the start of a group. For {\fArial;12}
  // the first string is {\fArial; and the second is one closing brace, so new text can be set
  // between them.
  std::pair<std::wstring, std::wstring> codes;
  while (!contents.empty()) {
    const KxDbMTextPart part = kxdbLeadingMTextPart(contents);
    if (part.kind != KxDbMTextPart::kFormat && part.kind != KxDbMTextPart::kGroupStart) break;
    codes.first += part.source;
    if (part.kind == KxDbMTextPart::kGroupStart) codes.second += L'}';
    contents.remove_prefix(part.source.size());
  }
  return codes;
}

bool isForNumbers(int dataType) { return dataType == KxValue::kReal || dataType == KxValue::kInteger; }

// A number counts with all its digits, and shows itself as the file does unless the cell has a format.
KxValue valueFor(const KxDbTable& table, int row, int column, std::optional<double> number,
                 const std::pair<std::wstring, std::wstring>& codes, std::wstring_view text,
                 const text::NumberSigns& signs) {
  const auto& [before, after] = codes;
  int dataType = 0, unitType = 0;
  table.getDataType(row, column, dataType, unitType);
  // A text is read as a number only where the cell's type asks for one. In other cells "007" stays
  // a text unless the sheet itself gave a number.
  if (!number && isForNumbers(dataType)) number = numberIn(KxString(text), signs);
  if (!number) return KxString(before + asContents(text) + after);
  KxValue value = numberWithLook(*number, before + asContents(text) + after);
  // Nobody has agreed to round it, also in sums.
  if (dataType == KxValue::kInteger && *number != std::round(*number)) return value;
  if (isForNumbers(dataType)) return asCellType(value, {}, dataType, unitType);
  // The cell's own format is to show the number, so the file's text is taken out of the look. Font
  // codes stay, around a placeholder for the number.
  if (!table.dataFormat(row, column).isEmpty())
    kxdbSetLook(value, before.empty() ? KxString() : KxString(before + std::wstring(kNumberInLook) + after));
  return value;
}

void write(KxDbTable& table, int row, int column, std::wstring_view text, std::optional<double> number,
           const text::NumberSigns& signs = {}) {
  const KxValue earlier = table.value(row, column);
  // A text cell has its codes in its contents, a number in its look. Both are read before anything
  // is deleted below.
  const KxString* contents = earlier.get<KxString>();
  const auto codes = codesAround(contents ? contents->view() : earlier.look().view());
  while (table.numContents(row, column) > 1) table.deleteContent(row, column, 1);
  // An empty text still goes in with its codes if there are any, so that the font is there when
  // the sheet has a text again.
  if (text.empty() && codes.first.empty())
    table.deleteContent(row, column);
  else
    table.setValue(row, column, 0, withSigns(valueFor(table, row, column, number, codes, text, signs), signs),
                   kParseWithPoints);
}

std::optional<double> numberAt(const LinkedSheet& sheet, std::pair<int, int> place) {
  const auto number = sheet.numbers.find(place);
  return number == sheet.numbers.end() ? std::nullopt : std::optional(number->second);
}

}  // namespace

// What a merged block covers isn't seen, and would count in sums.
template <typename Visit>
void LinkedCells::forEach(const KxDbTable& table, Visit visit) const {
  for (int row = range_.topRow; row <= range_.bottomRow; ++row)
    for (int column = range_.leftColumn; column <= range_.rightColumn; ++column) {
      int firstRow = row, firstColumn = column;
      // For a merged cell this gives the block's first cell; otherwise both stay the cell itself.
      // Only a cell that is its own first one is visited.
      table.isMergedCell(row, column, &firstRow, nullptr, &firstColumn, nullptr);
      // The row is counted from the top of the range, moved, and only then placed in the sheet. If
      // row 2 of the range has moved to 3 and the source starts at sheet row 10, the place is row
      // 13. It can be none, which visitors have to expect.
      const auto place = source_.placeOf(moves_.to(row - range_.topRow), column - range_.leftColumn);
      if (firstRow == row && firstColumn == column) visit(row, column, place);
    }
}

// As large as the table's range, but starting at the source's first cell. Five rows and three
// columns linked to B2:C4 give rows 1 to 5 and columns 1 to 3, cut to rows 1 to 3 and columns 1 to
// 2.
KxCellRange LinkedCells::needed() const {
  const auto [row, column] = source_.placeOf(0, 0).value_or(std::pair(0, 0));
  return source_.cut(
      {row, column, row + range_.bottomRow - range_.topRow, column + range_.rightColumn - range_.leftColumn});
}

namespace {

// Spreadsheets hold mere numbers, and everybody sees them in his own way.
text::NumberSigns signsOf(const LinkedSheet& sheet, const std::wstring& text) {
  return sheet.writing.decimal ? signsReading(text, sheet.writing.signs()) : text::ownNumberSigns();
}

void fillCell(KxDbTable& table, int row, int column, const LinkedSheet& sheet,
              const std::optional<std::pair<int, int>>& place) {
  const auto found = place ? sheet.texts.find(*place) : sheet.texts.end();
  // Asked before the texts, so a formula without a result shows this even if the sheet has a text
  // for it. A cell without a place is emptied like one whose place has no text.
  if (place && sheet.withoutResults.contains(*place))
    write(table, row, column, kNoResult, {});
  else if (found == sheet.texts.end())
    write(table, row, column, {}, {});
  else
    write(table, row, column, found->second, numberAt(sheet, *place), signsOf(sheet, found->second));
}

}  // namespace

void LinkedCells::fill(KxDbTable& table, const LinkedSheet& sheet) const {
  forEach(table, [&](int row, int column, const auto& place) { fillCell(table, row, column, sheet, place); });
}

namespace {

// As the sheet would have it.
std::wstring textFor(const LinkedSheet& sheet, const KxDbTable& table, int row, int column) {
  // Without a decimal sign the sheet has no notation of its own, and the text is taken as the
  // table shows it.
  if (!sheet.writing.decimal) return std::wstring(table.textString(row, column).view());
  const KxValue held = table.value(row, column);
  const bool isNumber = !held.get<KxString>();
  const bool isMoney = held.unitType() & KxValue::kCurrency;  // whose "$" and digits are those of the format
  // For money the plain number is written, as the currency sign and the rounding belong to the
  // cell's format and not to the list.
  const auto amount = isMoney && isNumber ? shownNumber(held) : std::nullopt;
  std::wstring text = amount ? numberForList(*amount, sheet.writing.signs())
                             : textForList(table, row, column, sheet.writing.signs());
  // Where the meaning of a comma is still open, a number such as 1,250 could be read back as
  // another one. Without the comma it can't.
  if (isNumber && sheet.writing.isCommaOpen && isDoubtful(text)) std::erase(text, L',');
  return text;
}

bool isShown(const SheetTexts& texts, const std::optional<std::pair<int, int>>& place,
             const LinkedSheet& sheet, const KxDbTable& table, int row, int column) {
  const auto found = place ? texts.find(*place) : texts.end();
  // A place without an entry is never shown, even if the cell is empty too.
  return found != texts.end() && textFor(sheet, table, row, column) == found->second;
}

}  // namespace

void LinkedCells::fillValues(KxDbTable& table, const LinkedSheet& sheet, const SheetTexts& own) const {
  forEach(table, [&](int row, int column, const auto& place) {
    if (table.fieldId(row, column).isNull() && !isShown(own, place, sheet, table, row, column))
      fillCell(table, row, column, sheet, place);
  });
}

void LinkedCells::fillFormulas(KxDbTable& table, const LinkedSheet& sheet, const SheetTexts& own,
                               const SheetTexts* known) const {
  const auto isForeign = [&](const std::pair<int, int>& place) {
    // A place counts as foreign if we didn't write it and its text differs from the one known
    // before. Without known texts, each place that isn't our own counts.
    return !own.contains(place) && (!known || textAt(*known, place) != textAt(sheet.texts, place));
  };
  forEach(table, [&](int row, int column, const auto& place) {
    // A formula whose row has no place any more is replaced as well, by an empty cell. One that
    // already gives the sheet's text stays.
    if (!table.fieldId(row, column).isNull() && (!place || isForeign(*place)) &&
        !isShown(sheet.texts, place, sheet, table, row, column))
      fillCell(table, row, column, sheet, place);
  });
}

void LinkedCells::fill(KxDbTable& table, const LinkedSheet& sheet, const SheetTexts& places) const {
  forEach(table, [&](int row, int column, const auto& place) {
    if (place && places.contains(*place)) fillCell(table, row, column, sheet, place);
  });
}

std::unique_ptr<KxDbTable> LinkedCells::filledCopy(const KxDbTable& table, const LinkedSheet& sheet) const {
  // The fill works on a clone, so a comparison never changes the real table.
  std::unique_ptr<KxDbTable> filled(static_cast<KxDbTable*>(table.clone()));
  fill(*filled, sheet);
  return filled;
}

namespace {

bool areAlike(const KxDbTable& one, const KxDbTable& other, int row, int column) {
  const auto numberIn = [&](const KxDbTable& table) {
    const KxValue value = table.value(row, column);
    return value.get<KxString>() ? std::nullopt : shownNumber(value);
  };
  // Equal texts aren't enough: 2.5 and 2.504 may both show as 2.5, and the number would be lost.
  // For texts both numbers are none and only the text counts.
  return one.textString(row, column) == other.textString(row, column) && numberIn(one) == numberIn(other);
}

// The number of the file, in a format that the file doesn't have.
bool isOnlyFormatted(const LinkedSheet& sheet, const std::pair<int, int>& place, const KxDbTable& table,
                     int row, int column) {
  int dataType = 0, unitType = 0;
  table.getDataType(row, column, dataType, unitType);
  const bool hasFormat = isForNumbers(dataType) || !table.dataFormat(row, column).isEmpty();
  const auto held = hasFormat ? shownNumber(table.value(row, column)) : std::nullopt;
  if (!held) return false;
  const std::wstring text = textAt(sheet.texts, place);
  // Sheets without their own notation get this leniency only in cells whose content can't be
  // edited. In the others a number that looks different may have been typed.
  if (!sheet.writing.decimal) return !table.isContentEditable(row, column) && showsNumber(text, *held);
  // Earlier drawings took 1'250.00 for a length there.
  return hasApostrophes(text) && held == shownNumber(KxString(text));
}

}  // namespace

SheetTexts LinkedCells::differencesFrom(const LinkedSheet& sheet, const KxDbTable& table) const {
  const auto filled = filledCopy(table, sheet);
  SheetTexts differences;
  forEach(table, [&](int row, int column, const auto& place) {
    if (!place || areAlike(table, *filled, row, column) || isOnlyFormatted(sheet, *place, table, row, column))
      return;
    std::wstring now = textFor(sheet, table, row, column);
    // Has to differ from both the filled copy and the sheet's raw text. The first leaves out what
    // formats do to the value, the second a change that would write the text already there. A
    // cleared cell is kept as an empty text.
    if (now != textFor(sheet, *filled, row, column) && now != textAt(sheet.texts, *place))
      differences[*place] = std::move(now);
  });
  return differences;
}

SheetTexts LinkedCells::valuesUnlike(const LinkedSheet& sheet, const KxDbTable& table) const {
  const auto filled = filledCopy(table, sheet);
  SheetTexts unlike;
  forEach(table, [&](int row, int column, const auto& place) {
    // Formulas are left out, as their results are expected to differ. The texts are those that the
    // table shows, not in the sheet's notation.
    if (place && table.fieldId(row, column).isNull() && !areAlike(table, *filled, row, column))
      unlike[*place] = table.textString(row, column).view();
  });
  return unlike;
}

std::set<std::pair<int, int>> LinkedCells::numbersShownAs(const SheetTexts& texts,
                                                          const KxDbTable& table) const {
  std::set<std::pair<int, int>> numbers;
  forEach(table, [&](int row, int column, const auto& place) {
    // Text cells are left out even if they read the same, so the result holds only places with a
    // real number behind them.
    const bool isText = table.value(row, column).get<KxString>();
    if (place && !isText && table.textString(row, column) == textAt(texts, *place)) numbers.insert(*place);
  });
  return numbers;
}
