/*
 * Lays out a grid of read cells as a table of the drawing. Texts are fitted first, then hidden
 * lines are dropped and merged blocks collected from what is left; after that the table gets its
 * counts, sizes and contents, and merging comes last. Merged areas are recognised by the kinds of
 * their cells, so dropHiddenLines has to keep these consistent when the first cell of an area
 * goes.
 */
#include "clipboard/spreadsheet/sheet_layout.h"

#include <cmath>
#include <cstdlib>
#include <numbers>

#include "access/current_document.h"
#include "access/local_message.h"
#include "clipboard/spreadsheet/cell_contents.h"
#include "clipboard/spreadsheet/xml_table.h"
#include "kxdb/database.h"
#include "kxdb/screen_color.h"
#include "kxdb/table.h"

namespace {

// Without a current drawing the answer is false, and sizes stay unscaled.
bool isMetric() {
  const KxDbDatabase* drawing = currentDrawing();
  return drawing && drawing->measurement();
}

// Takes the extent from the kinds, not from rowSpan and columnSpan, which still count lines that
// were dropped. A Read cell at 0, 0 with two BesideFirst to its right and one BelowFirst under it
// gives rows 0 to 1 and columns 0 to 2.
KxArray<MergeRange> mergedBlocks(SheetData& sheet) {
  KxArray<MergeRange> blocks;
  const auto isOf = [&](int row, int column, SheetCellKind kind) {
    return sheet.has(row, column) && sheet.at(row, column).kind == kind;
  };
  for (int row = 0; row < sheet.rowCount; ++row)
    for (int column = 0; column < sheet.columnCount; ++column) {
      if (!isOf(row, column, SheetCellKind::Read)) continue;
      MergeRange block{row, row, column, column};
      while (isOf(row, block.lastColumn + 1, SheetCellKind::BesideFirst)) ++block.lastColumn;
      while (isOf(block.lastRow + 1, column, SheetCellKind::BelowFirst)) ++block.lastRow;
      if (block.lastRow > row || block.lastColumn > column) blocks.append(block);
    }
  return blocks;
}

// The vertical place gives 1, 4 or 7, and the horizontal one adds 0, 1 or 2: centred vertically
// and set to the right gives 4 + 2 = 6. When neither is known, 0 makes putFormat leave the table's
// alignment alone.
int alignmentOf(const SheetCell& cell) {
  int alignment = 0;
  switch (cell.vertical) {
    case -4160:  // top
    case -4130:  // justified
      alignment = 1;
      break;
    case -4117:  // distributed
    case -4108:  // centre
      alignment = 4;
      break;
    case -4107:  // bottom
      alignment = 7;
      break;
  }
  switch (cell.horizontal) {
    case -4152:  // right
      return alignment + 2;
    case -4117:  // distributed
    case -4108:  // centre
    case 7:      // centre of the selection
      return alignment + 1;
    default:
      return alignment;
  }
}

void putText(KxDbTable& table, int row, int column, const SheetCell& cell, const KxString& style) {
  // The name only views the cell's font, which lives longer than this call.
  const CellFont font{cell.font.lfFaceName, cell.font.lfWeight != FW_NORMAL, cell.font.lfItalic != 0,
                      cell.font.lfUnderline != 0};
  constexpr int kParse = 4;
  table.setValue(row, column, 0, cellContents(font, cell.text, cell.number), kParse);
  table.setCellStyle(row, column, style);
}

void putFormat(KxDbTable& table, int row, int column, const SheetCell& cell, double unit) {
  // Black and white count as not set, so the table's own colours remain.
  const auto isSpecial = [](COLORREF color) { return color != 0 && color != 0xFFFFFF; };
  if (isSpecial(cell.backgroundColor))
    table.setBackgroundColor(row, column, colorFromScreen(cell.backgroundColor));
  if (isSpecial(cell.fontColor)) table.setContentColor(row, column, 0, colorFromScreen(cell.fontColor));
  constexpr double kSizeDivisor = 100;
  // readFont stores sizes negated, so only the magnitude counts. A lfHeight of -11 gives 0.11, or
  // 2.794 in a metric drawing; 0 keeps the table's own height.
  const double height = std::abs(cell.font.lfHeight) / kSizeDivisor * unit;
  if (height > 0) table.setTextHeight(row, column, 0, height);
  // The cell has degrees and the table takes radians, so 90 becomes half of pi.
  table.setRotation(row, column, 0, cell.rotation * std::numbers::pi / 180);
  const int alignment = alignmentOf(cell);
  if (alignment > 0) table.setAlignment(row, column, alignment);
}

}  // namespace

bool fillTableFromSheetData(COleItemAgent& agent, SheetData& data, KxDbTable& table) {
  fitCellTexts(data);
  // Moves cells within data as well, so from here on only the reduced copy is used.
  SheetData sheet = dropHiddenLines(data);
  // Happens also when all rows or all columns are hidden; the caller then discards the table.
  if (sheet.rowCount == 0 || sheet.columnCount == 0) return false;
  agent.mergeList = mergedBlocks(sheet);

  table.setTableStyle(currentTableStyle());
  table.setNumRows(sheet.rowCount);
  table.setNumColumns(sheet.columnCount);
  constexpr double kRowHeight = 2 * 4.5, kColumnWidth = 63.5;
  // Even sizes to begin with; the loops below give each row and column its own.
  table.setHeight(sheet.rowCount * kRowHeight);
  table.setWidth(sheet.columnCount * kColumnWidth);
  for (int row = 0; row < table.numRows(); ++row) table.setCellStyle(row, -1, L"_DATA");

  constexpr double kMillimetresOfInch = 25.4, kWider = 1;
  const double unit = isMetric() ? kMillimetresOfInch : 1;
  for (int row = 0; row < sheet.rowCount; ++row) table.setRowHeight(row, sheet.heightOf(row) * unit);
  for (int column = 0; column < sheet.columnCount; ++column)
    table.setColumnWidth(column, sheet.widthOf(column) * unit + kWider);
  const KxString style = messageText(45112, L"正中");
  for (int row = 0; row < sheet.rowCount; ++row)
    for (int column = 0; column < sheet.columnCount; ++column) {
      const SheetCell& cell = sheet.at(row, column);
      if (cell.kind != SheetCellKind::Read) continue;
      // A cell without text gets no value or style, but still its format, so a coloured blank
      // keeps its background.
      if (!cell.text.empty()) putText(table, row, column, cell, style);
      putFormat(table, row, column, cell, unit);
    }
  // The blocks reach it through agent.mergeList. They were collected from the reduced grid, so
  // their rows and columns are those of the table.
  applyMergeList(agent, table);
  return true;
}

namespace {

// Lines outside the grid are ignored, and duplicates change nothing. Three lines with 1 and 5
// hidden give true, false, true.
std::vector<bool> visibleLines(int count, const std::vector<int>& hidden) {
  std::vector<bool> isVisible(static_cast<std::size_t>(count), true);
  for (const int line : hidden)
    if (line >= 0 && line < count) isVisible[static_cast<std::size_t>(line)] = false;
  return isVisible;
}

}  // namespace

// First passes the contents of hidden first cells on, then copies the visible lines. In a 2 by 2
// area with its upper row hidden, the BelowFirst cell becomes the Read one. The BesideFirst cell
// becomes Read for a moment too, and on its turn makes the Covered cell under it BesideFirst, so
// the lower row is left as a merged pair.
SheetData dropHiddenLines(SheetData& data) {
  const std::vector<bool> rows = visibleLines(data.rowCount, data.hiddenRows);
  const std::vector<bool> columns = visibleLines(data.columnCount, data.hiddenColumns);
  const auto isShown = [](const std::vector<bool>& lines, int line) {
    return lines[static_cast<std::size_t>(line)];
  };
  // What a hidden line covers besides the first cell becomes the edge of the area that is left.
  const auto move = [&](const SheetCell& first, int row, int column, SheetCellKind next, SheetCellKind edge) {
    if (!data.has(row, column)) return;
    SheetCell& neighbour = data.at(row, column);
    if (neighbour.kind == next)
      neighbour = first;
    else if (neighbour.kind == SheetCellKind::Covered)
      neighbour.kind = edge;
  };
  for (int row = 0; row < data.rowCount; ++row)
    for (int column = 0; column < data.columnCount; ++column) {
      const SheetCell cell = data.at(row, column);
      // Contents move only down or to the right, to cells this loop has yet to visit. If that line
      // is hidden too, they are passed on again.
      if (cell.kind != SheetCellKind::Read || (isShown(rows, row) && isShown(columns, column))) continue;
      move(cell, row + 1, column, SheetCellKind::BelowFirst, SheetCellKind::BesideFirst);
      move(cell, row, column + 1, SheetCellKind::BesideFirst, SheetCellKind::BelowFirst);
    }

  SheetData visible(static_cast<int>(std::count(rows.begin(), rows.end(), true)),
                    static_cast<int>(std::count(columns.begin(), columns.end(), true)));
  int toRow = 0;
  for (int row = 0; row < data.rowCount; ++row) {
    if (!isShown(rows, row)) continue;
    int toColumn = 0;
    for (int column = 0; column < data.columnCount; ++column) {
      if (!isShown(columns, column)) continue;
      visible.widthOf(toColumn) = data.widthOf(column);
      // toColumn advances for visible columns only: with column 1 of 3 hidden, columns 0 and 2 go
      // to 0 and 1.
      visible.at(toRow, toColumn++) = data.at(row, column);
    }
    visible.heightOf(toRow++) = data.heightOf(row);
  }
  return visible;
}
