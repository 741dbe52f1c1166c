/*
 * Reads an XML spreadsheet into the agent: its styles, one sheet of cells and the list of merged
 * areas. Styles come first and are completed by inheritance, because a number's text depends on
 * the format of its style. The columns follow and create the sheet at its full size, which the
 * rows then fill. Positions in the file count from 1 and may jump ahead, so columns, rows and
 * cells each carry a running index that counts from 0. The extent of a table can also be read
 * alone, without an agent.
 */
#include "clipboard/spreadsheet/xml_reader.h"

#include <chrono>
#include <cmath>
#include <cwchar>
#include <limits>

#include "access/complain.h"
#include "access/local_message.h"
#include "clipboard/spreadsheet/number_formats.h"
#include "clipboard/spreadsheet/xml_values.h"

namespace {

// A length that is missing, unreadable or not above 0 leaves the value as it was, so callers put
// their default there first.
void readLength(const CVrXmlElement& element, const wchar_t* name, double& length) {
  KxString text;
  double read = 0;
  if (readText(element, name, text) && parseDouble(text, read) && read > 0) length = read;
}

const CVrXmlElement* tableIn(const CVrXmlElement& root) {
  const CVrXmlElement* worksheet = root.child(L"Worksheet");
  return worksheet ? worksheet->child(L"Table") : nullptr;
}

void inheritParentStyles(COleItemAgentExcel& agent) {
  for (auto& [id, style] : agent.styles) {
    if (id == L"Default" || style.parentId.isEmpty()) continue;
    const auto parent = agent.styles.find(std::wstring(style.parentId.view()));
    // The parent is copied, so that a style which names itself isn't read while it is written.
    if (parent != agent.styles.end()) inheritStyle(style, XmlStyle(parent->second));
  }
}

// Where the next line is, when the element says so.
void moveTo(const CVrXmlElement& element, int count, int& index) {
  // ss:Index 5 gives 4. The wider type keeps the subtraction from overflowing, and a place outside
  // the sheet leaves the index alone.
  const std::int64_t named = std::int64_t{integerAt(element, L"ss:Index")} - 1;
  if (named > 0 && named < count) index = static_cast<int>(named);
}

// Takes only a full date with a time. "1899-12-31T12:00:00" gives 1.5, and "1899-12-29T06:00:00"
// gives -1.25: the day is -1, and the quarter is taken away from it. Fractions of a second are
// dropped.
std::optional<double> readDate(const KxString& text) {
  int year = 0, month = 0, day = 0, hour = 0, minute = 0;
  float second = 0;
  const int read =
      std::swscanf(text, L"%9d-%9d-%9dT%9d:%9d:%f", &year, &month, &day, &hour, &minute, &second);
  const std::chrono::year_month_day date{std::chrono::year(year),
                                         std::chrono::month(static_cast<unsigned>(month)),
                                         std::chrono::day(static_cast<unsigned>(day))};
  constexpr int kFirstYear = 100, kLastYear = 9999;
  const bool isTime = hour >= 0 && hour < 24 && minute >= 0 && minute < 60 && second >= 0 && second < 60;
  // The day count below is only meaningful for a date that exists, so 30 February is turned away
  // here.
  if (read != 6 || year < kFirstYear || year > kLastYear || !date.ok() || !isTime) return std::nullopt;
  constexpr std::chrono::sys_days kFirst = std::chrono::year(1899) / 12 / 30;
  const int days = static_cast<int>((std::chrono::sys_days(date) - kFirst).count());
  const double time = (hour * 3600 + minute * 60 + static_cast<int>(second)) / 86400.0;
  // Before the first day the time still counts forward.
  return days < 0 ? days - time : days + time;
}

}  // namespace

bool loadXmlSpreadsheet(COleItemAgentExcel& agent, const KxString& path) {
  XmlFile file;
  const CVrXmlElement* root = file.load(path);
  const CVrXmlElement* styles = root ? root->child(L"Styles") : nullptr;
  if (!styles) return false;
  readXmlStyles(agent, *styles);
  // Parents go before the default style, since inheritance fills only what is still empty and the
  // nearer style has to win.
  inheritParentStyles(agent);
  inheritDefaultStyle(agent);
  const CVrXmlElement* table = tableIn(*root);
  // The columns must be read before the rows, which write into the sheet made there and take
  // styles from its columns.
  if (!table || !readXmlTableColumns(agent, *table) || !readXmlRows(agent, *table)) return false;
  formatCellTextsThroughApplication(agent);
  return true;
}

namespace {

// All lines look alike until the file says more.
XmlSheet emptySheet(const CVrXmlElement& table, int rows, int columns) {
  // In points, for a table that names no sizes of its own.
  double width = 54, height = 13.5;
  readLength(table, L"ss:DefaultColumnWidth", width);
  readLength(table, L"ss:DefaultRowHeight", height);
  KxString style;
  readText(table, L"ss:StyleID", style);
  const auto rowCount = static_cast<std::size_t>(rows), columnCount = static_cast<std::size_t>(columns);
  return {.rowCount = rows,
          .columnCount = columns,
          .columnWidths = std::vector<double>(columnCount, width),
          .rowHeights = std::vector<double>(rowCount, height),
          .columnStyleIds = std::vector<KxString>(columnCount, style),
          .cells = std::vector<std::vector<XmlCell>>(rowCount, std::vector<XmlCell>(columnCount))};
}

// Of the column at the index, which may stand for those behind it too. Answers the next one.
std::int64_t readColumn(const CVrXmlElement& element, std::int64_t index, XmlSheet& sheet) {
  const auto at = static_cast<std::size_t>(index);
  readLength(element, L"ss:Width", sheet.columnWidths[at]);
  // The table's style holds only for columns without an element; one that has an element but no
  // style goes back to the default.
  sheet.columnStyleIds[at] = L"Default";
  readText(element, L"ss:StyleID", sheet.columnStyleIds[at]);
  constexpr int kLongestSpan = 50;
  const int span = std::min(integerAt(element, L"ss:Span"), kLongestSpan);
  // The span counts the columns behind this one: index 2 with a span of 3 fills 2 to 5 and answers
  // 6. It ends at the sheet's edge, and a negative span does nothing.
  for (int k = 0; k < span && index + 1 < sheet.columnCount; ++k) {
    const auto next = static_cast<std::size_t>(++index);
    sheet.columnWidths[next] = sheet.columnWidths[at];
    sheet.columnStyleIds[next] = sheet.columnStyleIds[at];
  }
  return index + 1;
}

}  // namespace

bool readXmlTableColumns(COleItemAgentExcel& agent, const CVrXmlElement& table) {
  constexpr int kMostCells = 10000;
  const int rows = integerAt(table, L"ss:ExpandedRowCount"),
            columns = integerAt(table, L"ss:ExpandedColumnCount");
  // Checked before anything is allocated. Each side is also tested alone, so that 20000 rows with
  // 0 columns bring the message too.
  if (rows > kMostCells || columns > kMostCells ||
      (rows > 0 && columns > 0 && std::int64_t{rows} * columns > kMostCells)) {
    complain(L"%s", messageText(43621, L"\nSelect too many rows or columns!"));
    // Lets the caller tell this failure, which the user has seen, from the silent one below.
    agent.importStopped = true;
    return false;
  }
  if (rows < 1 || columns < 1) return false;

  agent.sheet = emptySheet(table, rows, columns);
  std::int64_t index = 0;
  for (int i = 0; i < table.childCount(); ++i) {
    const CVrXmlElement& element = *table.childAt(i);
    if (!(element.name() == L"Column")) continue;
    // Without an index of its own the column takes the running one: 1 is added for the fallback
    // and taken off again.
    index = std::int64_t{integerAt(element, L"ss:Index", static_cast<int>(index) + 1)} - 1;
    // The first column outside the sheet ends the reading, but the columns read so far stay valid.
    if (index < 0 || index >= columns) break;
    index = readColumn(element, index, agent.sheet);
  }
  return true;
}

namespace {

// One row with its cells.
class RowReader {
 public:
  RowReader(COleItemAgentExcel& agent, int row) : agent_(agent), sheet_(agent.sheet), row_(row) {}

  void read(const CVrXmlElement& element) {
    readLength(element, L"ss:Height", sheet_.rowHeights[static_cast<std::size_t>(row_)]);
    KxString style;
    readText(element, L"ss:StyleID", style);
    int column = 0;
    for (int i = 0; i < element.childCount(); ++i) {
      const CVrXmlElement& cell = *element.childAt(i);
      if (!(cell.name() == L"Cell")) continue;
      moveTo(cell, sheet_.columnCount, column);
      // Skipped, not ended, because a later cell may name an index inside the sheet.
      if (column >= sheet_.columnCount) continue;
      readCell(cell, column, style);
      // The next cell starts behind the merged area: one at column 1 that covers two more is
      // followed by column 4.
      column = std::min(readMerge(cell, column) + 1, sheet_.columnCount);
    }
  }

 private:
  // Answers the last column that the cell covers.
  int readMerge(const CVrXmlElement& element, int column) {
    // Cuts the area off at the sheet's edge: row 2 with 5 more in a sheet of 4 rows ends at row 3.
    // A negative number counts as none.
    const auto last = [&](const wchar_t* name, int first, int count) {
      const std::int64_t more = std::max(integerAt(element, name), 0);
      return static_cast<int>(std::min<std::int64_t>(first + more, count - 1));
    };
    const MergeRange range{row_, last(L"ss:MergeDown", row_, sheet_.rowCount), column,
                           last(L"ss:MergeAcross", column, sheet_.columnCount)};
    // Cells that cover only themselves aren't listed.
    if (range.lastRow > row_ || range.lastColumn > column) agent_.mergeList.append(range);
    return range.lastColumn;
  }

  void readCell(const CVrXmlElement& element, int column, const KxString& rowStyle) {
    const auto at = static_cast<std::size_t>(column);
    XmlCell& cell = sheet_.cells[static_cast<std::size_t>(row_)][at];
    // The cell's own style wins over the row's, and that over the column's.
    cell.styleId = rowStyle.isEmpty() ? sheet_.columnStyleIds[at] : rowStyle;
    readText(element, L"ss:StyleID", cell.styleId);
    if (const CVrXmlElement* data = element.child(L"Data"))
      readXmlCellData(agent_, *data, cell);
    else if (const CVrXmlElement* rich = element.child(L"ss:Data"))
      collectRichText(*rich, cell.text);
  }

  COleItemAgentExcel& agent_;
  XmlSheet& sheet_;
  const int row_;
};

}  // namespace

bool readXmlRows(COleItemAgentExcel& agent, const CVrXmlElement& table) {
  int row = 0;
  for (int i = 0; i < table.childCount(); ++i) {
    const CVrXmlElement& element = *table.childAt(i);
    if (!(element.name() == L"Row")) continue;
    moveTo(element, agent.sheet.rowCount, row);
    // Later rows may still name an index inside the sheet, so the loop goes on.
    if (row >= agent.sheet.rowCount) continue;
    RowReader(agent, row).read(element);
    ++row;
  }
  return true;
}

namespace {

void readNumber(const COleItemAgentExcel& agent, XmlCell& cell) {
  if (!parseDouble(cell.text, cell.number)) return;
  cell.type = XmlDataType::Number;
  const auto style = agent.findXmlStyle(cell.styleId);
  if (!style || !style->numberFormat.isEmpty()) return;
  constexpr double kOutside = std::numeric_limits<int>::min(), kMost = std::numeric_limits<int>::max();
  const double whole = std::trunc(cell.number);
  // A value beyond the range of int is measured from the lowest int, so that 3000000000.5 counts
  // as far from whole and is rounded too.
  const double counted = whole >= kOutside && whole <= kMost ? whole : kOutside;
  // Whole numbers keep the text of the file, so 5 doesn't become "5.0000".
  if ((cell.number - counted) * 100000 <= 1) return;
  const KxString rounded = KxString().format(L"%0.4f", cell.number);
  // A small number must not become none.
  if (rounded.view().find_first_of(L"123456789") != std::wstring_view::npos) cell.text = rounded;
}

}  // namespace

// Without a type the cell isn't touched. Number and DateTime become the cell's type only once the
// text could be read as such.
bool readXmlCellData(const COleItemAgentExcel& agent, const CVrXmlElement& data, XmlCell& cell) {
  KxString type;
  if (!readText(data, L"ss:Type", type)) return false;
  cell.text = ownText(data);
  cell.type = XmlDataType::String;
  if (type == L"Number") {
    readNumber(agent, cell);
  } else if (type == L"DateTime") {
    const auto date = readDate(cell.text);
    if (date) cell.type = XmlDataType::DateTime;
    // An unreadable date keeps the earlier value, and the cell stays a string with its text.
    cell.date = date.value_or(cell.date);
  } else if (type == L"Boolean") {
    cell.type = XmlDataType::Boolean;
    double truth = 0;
    // "1" gives TRUE and other numbers FALSE; a text without a number is kept.
    if (parseDouble(cell.text, truth)) cell.text = truth == 1 ? L"TRUE" : L"FALSE";
  } else if (!(type == L"String")) {
    cell.type = XmlDataType::Other;
  }
  return true;
}

void collectRichText(const CVrXmlElement& element, KxString& text) {
  // Adds to what is there, so the caller has to begin with an empty text.
  text += ownText(element).view();
  for (int i = 0; i < element.childCount(); ++i) collectRichText(*element.childAt(i), text);
}

bool readXmlTableExtent(const KxString& path, int& rows, int& columns) {
  XmlFile file;
  const CVrXmlElement* root = file.load(path);
  // Set before the first return, so that both are 0 after a failure as well.
  rows = columns = 0;
  const CVrXmlElement* table = root ? tableIn(*root) : nullptr;
  if (!table) return false;
  rows = integerAt(*table, L"ss:ExpandedRowCount");
  columns = integerAt(*table, L"ss:ExpandedColumnCount");
  return true;
}
