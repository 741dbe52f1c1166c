/*
 * Turns the name of the copied range into places on the opened sheet. A block of cells is
 * addressed from the sheet's start, whole rows or columns from the start of the used range, whose
 * offset is kept for finding hidden lines.
 */
#include <array>

#include "clipboard/spreadsheet/automation_reader.h"
#include "tables/links/sheet_ranges.h"

using namespace sheet_members;

std::optional<CopiedRange> locateCopiedRange(const COleItemAgent& agent, const AutomationObject& sheet) {
  const std::wstring_view source = agent.sourceOfCopy.view();
  // Without a ! rfind gives npos, and npos + 1 wraps to 0, so the whole text is read.
  const auto named = readSheetRange(source.substr(source.rfind(L'!') + 1));
  if (!named) return std::nullopt;
  const bool areRows = named->firstColumn == 0, areColumns = named->firstRow == 0;
  CopiedRange range;
  range.rowCount = named->lastRow - named->firstRow + 1;
  range.columnCount = named->lastColumn - named->firstColumn + 1;
  if (!areRows && !areColumns) {
    range.cells = sheet.object(kCells);
    range.firstRow = named->firstRow;
    range.firstColumn = named->firstColumn;
    return range;
  }
  // Of whole rows or columns only what is used counts.
  range.cells = sheet.object(kUsedRange);
  const int usedRows = range.cells.object(kRows).get(kCount).integer();
  constexpr int kAllRows = 65536;
  if (areRows) range.columnCount = range.cells.object(kColumns).get(kCount).integer();
  if (areColumns || range.rowCount >= kAllRows) range.rowCount = usedRows;
  // A used range that starts in row 3 has 2 rows before it; a missing member counts as 0.
  const auto before = [&](const wchar_t* name) {
    const auto member = range.cells.find(name);
    return member ? std::max(range.cells.get(*member).integer() - 1, 0) : 0;
  };
  range.rowsBefore = before(L"Row");
  range.columnsBefore = before(L"Column");
  return range;
}
