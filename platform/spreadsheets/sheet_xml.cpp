/*
 * Writes a range of a sheet as a workbook in the XML form of spreadsheets. SheetWriter goes
 * through the rows and asks for a style whenever a cell needs one; styles are numbered and
 * collected on the way. The document is put together at the end, because its styles stand before
 * the table that uses them. Merged blocks are written once, at their first cell, and cut where the
 * range ends.
 */
#include "platform/spreadsheets/sheet_xml.h"

#include <cmath>

#include "platform/spreadsheets/day_text.h"
#include "platform/spreadsheets/number_text.h"
#include "strings/characters.h"
#include "strings/format.h"

namespace {

std::wstring escaped(std::wstring_view text) {
  std::wstring all;
  // Each character is replaced just once, so the ampersand of a replacement isn't escaped again.
  for (const wchar_t c : text) switch (c) {
      case L'&':
        all += L"&amp;";
        break;
      case L'<':
        all += L"&lt;";
        break;
      case L'>':
        all += L"&gt;";
        break;
      case L'"':
        all += L"&quot;";
        break;
      case L'\n':
        // Written as a reference, since a bare line break could be taken for mere white space by a
        // reader.
        all += L"&#10;";
        break;
      default:
        // No such text may hold other control characters.
        if (c >= L' ' || c == L'\t') all += c;
    }
  return all;
}

std::wstring colorText(COLORREF color) {
  // A COLORREF has red in its lowest byte, so its digits can't be printed as they are: 0x0000FF is
  // red and becomes #FF0000.
  return text::format(L"#%02X%02X%02X", int{GetRValue(color)}, int{GetGValue(color)}, int{GetBValue(color)});
}

std::wstring wordOf(int alignment) {
  switch (alignment) {
    case kTop:
      return L"Top";
    case kBottom:
      return L"Bottom";
    case kCenter:
      return L"Center";
    case kLeft:
      return L"Left";
    case kRight:
      return L"Right";
    case kJustified:
      return L"Justify";
    case kDistributed:
      return L"Distributed";
    case kAcrossSelection:
      return L"CenterAcrossSelection";
    default:
      return L"";
  }
}

std::wstring styleText(const std::wstring& id, const WorkbookFormat& format) {
  std::wstring text = text::format(L"<Style ss:ID=\"%s\"><Alignment", id);
  // An alignment without a word of its own leaves the attribute out, and the reader decides.
  if (const std::wstring word = wordOf(format.horizontal); !word.empty())
    text += L" ss:Horizontal=\"" + word + L"\"";
  text += L" ss:Vertical=\"" + wordOf(format.vertical) + L"\"";
  if (format.rotation != 0) text += text::format(L" ss:Rotate=\"%d\"", format.rotation);
  text += text::format(L"/><Font ss:FontName=\"%s\" ss:Size=\"%g\" ss:Color=\"%s\"", escaped(format.fontName),
                       format.fontSize, colorText(format.fontColor));
  if (format.isBold) text += L" ss:Bold=\"1\"";
  if (format.isItalic) text += L" ss:Italic=\"1\"";
  if (format.underlines > 0)
    text += format.underlines == 1 ? L" ss:Underline=\"Single\"" : L" ss:Underline=\"Double\"";
  text += L"/>";
  if (format.hasFill)
    text += L"<Interior ss:Color=\"" + colorText(format.fill) + L"\" ss:Pattern=\"Solid\"/>";
  if (!format.numberFormat.empty())
    text += L"<NumberFormat ss:Format=\"" + escaped(format.numberFormat) + L"\"/>";
  return text + L"</Style>\n";
}

std::wstring dataText(const WorkbookCell& cell) {
  const auto data = [](const wchar_t* type, const std::wstring& text) {
    return text::format(L"<Data ss:Type=\"%s\">%s</Data>", type, text);
  };
  if (const auto* text = std::get_if<std::wstring>(&cell.value)) return data(L"String", escaped(*text));
  if (const auto* truth = std::get_if<bool>(&cell.value)) return data(L"Boolean", *truth ? L"1" : L"0");
  const auto* number = std::get_if<double>(&cell.value);
  // An empty cell has no data element, but its cell element may still carry a style or a merged
  // block.
  if (!number) return L"";
  constexpr double kAfterYear9999 = 2958466;
  const std::wstring& format = cell.look().numberFormat;
  // Readers of moments know whole seconds only.
  const bool hasParts = format.find(L"s.0") != format.npos;
  // Only a number that falls within the range of dates, under a date format without fractions of a
  // second, is written as a moment. A negative one stays a number even if its format is for dates.
  return *number >= 0 && *number < kAfterYear9999 && !hasParts && isDateFormat(format)
             ? data(L"DateTime", isoDate(*number))
             : data(L"Number", text::format(L"%.15g", *number));
}

// Without a format, readers round a number that isn't whole as they like.
bool needsFormat(const WorkbookCell& cell) {
  const auto* number = std::get_if<double>(&cell.value);
  constexpr double kLargestWhole = 2147483647;
  // Without a format 0.5 and 3000000000 need one, while 3 doesn't.
  return number && cell.look().numberFormat.empty() &&
         (*number != std::trunc(*number) || std::abs(*number) > kLargestWhole);
}

class SheetWriter {
 public:
  // Decides where the indexes start. For a range whose firstRow is 4, the first row gets index 5
  // if cells keep their own places, and index 1 otherwise.
  SheetWriter(const WorkbookSheet& sheet, const WorkbookRange& range, XmlPlaces places)
      : sheet_(sheet),
        range_(range),
        firstRow_(places == XmlPlaces::TheirOwn ? 0 : range.firstRow),
        firstColumn_(places == XmlPlaces::TheirOwn ? 0 : range.firstColumn) {}

  std::string write() {
    // Has to run before the text below is joined: styles_ is filled by this call and would still
    // be empty there.
    const std::wstring rows = rowsText();
    return text::toUtf8(
        L"<?xml version=\"1.0\"?>\n"
        L"<Workbook xmlns=\"urn:schemas-microsoft-com:office:spreadsheet\"\n"
        L" xmlns:ss=\"urn:schemas-microsoft-com:office:spreadsheet\">\n<Styles>\n" +
        styleText(L"Default", WorkbookFormat()) + styles_ + L"</Styles>\n<Worksheet ss:Name=\"" +
        escaped(sheet_.name) + L"\">\n" +
        text::format(L"<Table ss:ExpandedColumnCount=\"%d\" ss:ExpandedRowCount=\"%d\" "
                     L"ss:DefaultColumnWidth=\"54\" ss:DefaultRowHeight=\"13.5\">\n",
                     range_.lastColumn - firstColumn_ + 1, range_.lastRow - firstRow_ + 1) +
        columnsText() + rows + L"</Table>\n</Worksheet>\n</Workbook>\n");
  }

 private:
  std::wstring columnsText() const {
    std::wstring text;
    for (const auto& [column, width] : sheet_.columnWidths)
      if (column >= range_.firstColumn && column <= range_.lastColumn)
        text += text::format(L"<Column ss:Index=\"%d\"%s ss:AutoFitWidth=\"0\" ss:Width=\"%g\"/>\n",
                             column - firstColumn_ + 1,
                             sheet_.hiddenColumns.contains(column) ? L" ss:Hidden=\"1\"" : L"", width);
    return text;
  }

  std::wstring rowsText() {
    std::wstring text;
    for (int row = range_.firstRow; row <= range_.lastRow; ++row) {
      const auto height = sheet_.rowHeights.find(row);
      text += text::format(L"<Row ss:Index=\"%d\"", row - firstRow_ + 1);
      if (sheet_.hiddenRows.contains(row)) text += L" ss:Hidden=\"1\"";
      if (height != sheet_.rowHeights.end()) text += text::format(L" ss:Height=\"%g\"", height->second);
      text += L">";
      for (int column = range_.firstColumn; column <= range_.lastColumn; ++column)
        text += cellText(row, column);
      text += L"</Row>\n";
    }
    return text;
  }

  std::wstring cellText(int row, int column) {
    const WorkbookRange block = sheet_.block(row, column);
    // Cells that a merged block covers write nothing; its first cell speaks for them.
    if (block.firstRow != row || block.firstColumn != column) return L"";
    const WorkbookCell cell = sheet_.cell(row, column);
    // A block over rows 2 to 9 in a range that ends at row 5 merges 3 rows down from row 2, not 7.
    const int down = std::min(block.lastRow, range_.lastRow) - row;
    const int along = std::min(block.lastColumn, range_.lastColumn) - column;
    // An empty cell is left out only if it has neither a format nor a block to show. The explicit
    // index of the next cell keeps the gap.
    if (down == 0 && along == 0 && cell.value.index() == 0 && !cell.format) return L"";
    std::wstring text = text::format(L"<Cell ss:Index=\"%d\"", column - firstColumn_ + 1);
    if (along > 0) text += text::format(L" ss:MergeAcross=\"%d\"", along);
    if (down > 0) text += text::format(L" ss:MergeDown=\"%d\"", down);
    if (needsFormat(cell) || cell.format) text += L" ss:StyleID=\"" + styleOf(cell) + L"\"";
    return text + L">" + dataText(cell) + L"</Cell>";
  }

  std::wstring styleOf(const WorkbookCell& cell) {
    // The key says whether General has to be added, so all unformatted numbers that need it share
    // one style. Formats are told apart by address, not by content.
    std::wstring& id = ids_[{cell.format.get(), needsFormat(cell)}];
    if (id.empty()) {
      // The lookup above has already inserted the entry, so the size is at least 1 and the first
      // style is s62.
      id = text::format(L"s%d", static_cast<int>(ids_.size()) + 61);
      WorkbookFormat format = cell.look();
      if (needsFormat(cell)) format.numberFormat = L"General";
      styles_ += styleText(id, format);
    }
    return id;
  }

  // Only referred to, so the sheet must outlive the writer and stay unchanged: the addresses in
  // ids_ belong to its formats.
  const WorkbookSheet& sheet_;
  const WorkbookRange range_;
  const int firstRow_, firstColumn_;
  std::map<std::pair<const WorkbookFormat*, bool>, std::wstring> ids_;
  std::wstring styles_;
};

}  // namespace

std::string sheetXml(const WorkbookSheet& sheet, const WorkbookRange& range, XmlPlaces places) {
  return SheetWriter(sheet, range, places).write();
}
