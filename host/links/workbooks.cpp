/*
 * Turns the wanted cells of one sheet into texts, numbers and a count of columns. read() gets the
 * workbook from open() and then goes through the cells of its first sheet. As open() is virtual, a
 * derived kind can get its workbook in another way and keep the rest.
 */
#include "host/links/workbooks.h"

#include <algorithm>

#include "platform/spreadsheets/number_text.h"
#include "platform/spreadsheets/workbook_file.h"
#include "platform/strings/file_names.h"
#include "strings/characters.h"

bool Workbooks::includes(std::wstring_view file) const {
  constexpr std::wstring_view kExtensions[] = {L".xlsx", L".xlsm", L".ods", L".xls", L".xml"};
  return std::any_of(std::begin(kExtensions), std::end(kExtensions),
                     [&](std::wstring_view extension) { return text::hasExtension(file, extension); });
}

Workbook Workbooks::open(const std::wstring& file, const WorkbookPart& wanted, ListForm&) const {
  return openWorkbook(file, wanted);
}

LinkedSheet Workbooks::read(const std::wstring& file, const std::wstring& sheet, const KxCellRange& range,
                            ListForm& form) const {
  const WorkbookRange wanted{range.topRow, range.leftColumn, range.bottomRow, range.rightColumn};
  Workbook workbook = open(file, {sheet, wanted}, form);
  LinkedSheet read;
  // What open() answers must have at least one sheet, as front() needs one.
  read.name = workbook.sheets.front().name;
  for (const auto& [place, cell] : workbook.sheets.front().cells) {
    // A cell without a value has just its look and doesn't widen the sheet, while a value in
    // column 3, counted from 0, makes it 4 columns wide.
    const bool isColored = cell.value.index() == 0;
    if (!isColored) read.columns = std::max(read.columns, place.second + 1);
    // Formats leave blanks where signs or brackets of other numbers stand.
    if (std::wstring text = cell.text(); !text.empty()) {
      const auto* number = std::get_if<double>(&cell.value);
      read.texts[place] = number ? text::trim(text) : std::wstring_view(text);
      if (cell.shownNumber) read.numbers[place] = *cell.shownNumber;
      // The cell's own number takes precedence over shownNumber. That of a date isn't taken.
      if (number && !isDateFormat(cell.look().numberFormat)) read.numbers[place] = *number;
    }
  }
  read.withoutResults = std::move(workbook.sheets.front().withoutResults);
  for (const auto& [row, column] : read.withoutResults) read.columns = std::max(read.columns, column + 1);
  return read;
}
