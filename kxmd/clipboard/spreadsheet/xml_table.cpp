#include "clipboard/spreadsheet/xml_table.h"

#include <numbers>

#include "access/current_document.h"
#include "clipboard/spreadsheet/cell_contents.h"
#include "kxdb/database.h"
#include "kxdb/screen_color.h"
#include "kxdb/table.h"

KxDbObjectId currentTableStyle() {
  const KxDbDatabase* drawing = currentDrawing();
  return drawing ? KxDbObjectId(drawing->tablestyle()) : KxDbObjectId();
}

void fillTableFromXmlSheet(COleItemAgentExcel& agent, const XmlSheet& sheet, KxDbTable& table) {
  agent.readScreenMetrics();
  table.setTableStyle(currentTableStyle());
  table.setNumRows(sheet.rowCount);
  table.setNumColumns(sheet.columnCount);
  constexpr double kPointsOfInch = 72;
  for (int column = 0; column < sheet.columnCount; ++column)
    table.setColumnWidth(
        column, agent.pixelsPerInchX * sheet.columnWidths[static_cast<std::size_t>(column)] / kPointsOfInch);
  for (int row = 0; row < sheet.rowCount; ++row)
    table.setRowHeight(
        row, agent.pixelsPerInchY * sheet.rowHeights[static_cast<std::size_t>(row)] / kPointsOfInch);
  for (int row = 0; row < table.numRows(); ++row) table.setCellStyle(row, -1, L"_DATA");
  for (int row = 0; row < sheet.rowCount; ++row)
    for (int column = 0; column < sheet.columnCount; ++column)
      applyXmlCellFormat(agent, row, column,
                         sheet.cells[static_cast<std::size_t>(row)][static_cast<std::size_t>(column)], table);
  applyMergeList(agent, table);
}

namespace {

int alignmentOf(const XmlStyle& style, XmlDataType type) {
  const KxString usual = type == XmlDataType::String ? L"Left" : L"Right";
  const KxString horizontal = style.horizontal.isEmpty() ? usual : style.horizontal;
  const KxString vertical = style.vertical.isEmpty() ? KxString(L"Center") : style.vertical;
  const auto place = [](const KxString& word, std::initializer_list<const wchar_t*> words) {
    const auto found = std::find(words.begin(), words.end(), word);
    return found == words.end() ? -1 : static_cast<int>(found - words.begin());
  };
  const int down = place(vertical, {L"Top", L"Center", L"Bottom"});
  const int along = place(horizontal, {L"Left", L"Center", L"Right"});
  return down < 0 || along < 0 ? 1 : down * 3 + along + 1;
}

}  // namespace

void applyXmlCellFormat(const COleItemAgentExcel& agent, int row, int column, const XmlCell& cell,
                        KxDbTable& table) {
  const auto style = agent.findXmlStyle(cell.styleId);
  if (!style) return;
  if (style->hasInteriorColor) table.setBackgroundColor(row, column, colorFromScreen(style->interiorColor));
  constexpr COLORREF kBlack = 0, kWhite = 0xFFFFFF;
  if (style->hasInteriorColor || (style->fontColor != kBlack && style->fontColor != kWhite))
    table.setContentColor(row, column, 0, colorFromScreen(style->fontColor));
  if (style->rotation != 0) {
    const double degrees = style->rotation < 1 ? style->rotation + 360.0 : style->rotation;
    table.setRotation(row, column, 0, degrees * std::numbers::pi / 180);
  }
  table.setAlignment(row, column, alignmentOf(*style, cell.type));
  if (style->fontSize > 0) table.setTextHeight(row, column, 0, style->fontSize);
  const CellFont font{style->fontName.view(), style->isBold, style->isItalic, style->underline != 0};
  constexpr int kParse = 4;
  const auto number = cell.type == XmlDataType::Number ? std::optional(cell.number) : std::nullopt;
  table.setValue(row, column, 0, cellContents(font, cell.text.view(), number), kParse);
}

void applyMergeList(const COleItemAgent& agent, KxDbTable& table) {
  for (const MergeRange& range : agent.mergeList)
    table.mergeCells(range.firstRow, range.lastRow, range.firstColumn, range.lastColumn);
}
