/*
 * Takes copied spreadsheet cells from the clipboard into a temporary file, has a spreadsheet
 * program open that file and reads the cells through automation into the agent's SheetData. One
 * path takes the Biff8 block and finds the copied range by the name in the object descriptor; the
 * other takes the XML copy and uses the table's extent or, failing that, the used range. Both meet
 * in readCells, which hands the grid to the agent only after the whole read has finished.
 * Automation failures travel as AutomationError up to the two clipboard readers, which turn them
 * into false.
 */
#include "clipboard/spreadsheet/automation_reader.h"

#include "access/clipboard_access.h"
#include "access/complain.h"
#include "access/local_message.h"
#include "afx/wait_cursor.h"
#include "clipboard/spreadsheet/copied_xml_sheet.h"
#include "clipboard/spreadsheet/xml_reader.h"

using namespace sheet_members;

namespace {

// A program's range as the cells of a sheet.
class CellReader {
 public:
  CellReader(const COleItemAgent& agent, SheetData& data, const CopiedRange& range)
      : agent_(agent), data_(data), range_(range) {}

  // Goes row by row from the top left, so the first cell of a merged area is read before the rest.
  // readMergeArea then marks the others, and the test of the kind skips them.
  void readAll() {
    for (int row = 0; row < data_.rowCount; ++row)
      for (int column = 0; column < data_.columnCount; ++column)
        if (data_.at(row, column).kind == SheetCellKind::NotRead) read(row, column);
  }

 private:
  void read(int row, int column) {
    const AutomationObject from =
        range_.cells.object(kItem, range_.firstRow + row, range_.firstColumn + column);
    const AutomationObject interior = from.object(kInterior);
    SheetCell& cell = data_.at(row, column);
    cell.kind = SheetCellKind::Read;
    cell.text = from.get(kText).text().view();
    const AutomationValue value = from.get(kValue);
    // An empty text counts as not shown too. A number that appears as ### is dropped, and the cell
    // keeps only that text.
    const bool isShown =
        cell.text.find_first_not_of(L'#') != cell.text.npos;  // else the column is too narrow
    // Only a double counts as a number; values of other variant types, such as VT_DATE or VT_BOOL,
    // stay plain text.
    if (value.held().vt == VT_R8 && isShown) cell.number = value.number();
    // Widths are taken along the first row and heights along the first column. Cells there that a
    // merged area covers never get here, so readMergeArea measures them.
    if (row == 0) findWidth(from, column);
    if (column == 0) findHeight(from, row);
    cell.horizontal = from.get(kHorizontalAlignment).integer();
    cell.vertical = from.get(kVerticalAlignment).integer();
    readFont(from.object(kFont), cell);
    cell.backgroundColor = static_cast<COLORREF>(interior.get(kColor).integer());
    readMergeArea(from, row, column);
    cell.rotation = rotationOf(from.get(kOrientation).integer());
  }

  void findWidth(const AutomationObject& from, int column) {
    double& width = data_.widthOf(column);
    // Zero means not measured yet. The program measures in points: 54 points at 96 pixels per inch
    // are 96 * 54 / 72 = 72 pixels.
    if (width == 0) width = agent_.pixelsPerInchX * from.get(kWidth).number() / kPointsOfInch;
  }
  void findHeight(const AutomationObject& from, int row) {
    double& height = data_.heightOf(row);
    if (height == 0) height = agent_.pixelsPerInchY * from.get(kHeight).number() / kPointsOfInch;
  }

  void readFont(const AutomationObject& from, SheetCell& cell) const {
    cell.font = agent_.defaultFont;
    cell.fontColor = static_cast<COLORREF>(from.get(kColor).integer());
    constexpr int kBolder = 400, kNoLine = -4142, kLargest = 32767;
    // Added to the default weight, so 400 becomes 800; putText takes any weight but FW_NORMAL as
    // bold.
    if (from.get(kBold).isTrue()) cell.font.lfWeight += kBolder;
    if (from.get(kItalic).isTrue()) cell.font.lfItalic = 1;
    // One character less than the array holds, which leaves room for the zero written behind the
    // copy.
    const std::wstring name(from.get(kName).text().view().substr(0, std::size(cell.font.lfFaceName) - 1));
    if (!name.empty()) *std::copy(name.begin(), name.end(), cell.font.lfFaceName) = 0;
    // Clamped before the sign changes, so the negation can't overflow. A size of 11 is stored as
    // -11 without conversion to pixels, and 0 keeps the default height.
    const int size = std::clamp(from.get(kSize).integer(), -kLargest, kLargest);
    if (size != 0) cell.font.lfHeight = -size;
    if (from.get(kStrikethrough).isTrue()) cell.font.lfStrikeOut = 1;
    const int line = from.get(kUnderline).integer();
    if (line != kNoLine && line != 0) cell.font.lfUnderline = 1;
  }

  // Areas may reach beyond what was copied.
  void readMergeArea(const AutomationObject& from, int row, int column) {
    const AutomationObject area = from.object(kMergeArea);
    // The upper bound is at least 1 because row lies within the grid, as clamp requires. An area
    // of three rows that starts in the last copied row counts as one.
    const int rows = std::clamp(area.object(kRows).get(kCount).integer(), 1, data_.rowCount - row);
    const int columns =
        std::clamp(area.object(kColumns).get(kCount).integer(), 1, data_.columnCount - column);
    data_.at(row, column).rowSpan = rows;
    data_.at(row, column).columnSpan = columns;
    for (int i = 0; i < rows; ++i)
      for (int j = 0; j < columns; ++j) {
        SheetCell& covered = data_.at(row + i, column + j);
        if ((i == 0 && j == 0) || covered.kind != SheetCellKind::NotRead) continue;
        // A 2 by 3 area becomes Read, BesideFirst, BesideFirst over BelowFirst, Covered, Covered.
        // mergedBlocks later follows these two edges to find the extent again.
        covered.kind = i == 0   ? SheetCellKind::BesideFirst
                       : j == 0 ? SheetCellKind::BelowFirst
                                : SheetCellKind::Covered;
        if (data_.widthOf(column + j) != 0 && data_.heightOf(row + i) != 0) continue;
        // Items count from 1 within the area, hence the added 1.
        const AutomationObject cell = area.object(kItem, i + 1, j + 1);
        findWidth(cell, column + j);
        findHeight(cell, row + i);
      }
  }

  // The named orientations become 0, 90 or -90 degrees. Other values are degrees already, and
  // negative ones get a full turn: -45 gives 315, while 30 stays.
  static int rotationOf(int orientation) {
    constexpr int kHorizontal = -4128, kVertical = -4166, kDownward = -4170, kUpward = -4171;
    switch (orientation) {
      case kHorizontal:
        return 0;
      case kVertical:
      case kUpward:
        return 90;
      case kDownward:
        return -90;
      default:
        return orientation < 0 ? orientation + 360 : orientation;
    }
  }

  static constexpr double kPointsOfInch = 72;

  const COleItemAgent& agent_;
  SheetData& data_;
  const CopiedRange& range_;
};

std::vector<int> hiddenLines(const AutomationObject& lines, int first, int count) {
  std::vector<int> hidden;
  for (int i = 0; i < count; ++i)
    if (lines.object(kItem, first + i, AutomationValue::missing()).get(kHidden).isTrue()) hidden.push_back(i);
  return hidden;
}

// The metrics must come first, as CellReader scales sizes with them and starts each font from
// defaultFont. When reading throws, the agent keeps the sheetData it had.
void readCells(COleItemAgent& agent, const CopiedRange& range) {
  agent.readScreenMetrics();
  auto data = std::make_unique<SheetData>(range.rowCount, range.columnCount);
  CellReader(agent, *data, range).readAll();
  agent.sheetData = std::move(data);
}

// Only a view: the bytes have to outlive it.
std::string_view textOf(const std::vector<BYTE>& bytes) {
  return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

UINT formatNamed(const wchar_t* name) { return RegisterClipboardFormatW(name); }

}  // namespace

bool readClipboardWorkbook(COleItemAgent& agent) {
  const CWaitCursor wait;
  std::optional<std::vector<BYTE>> descriptor, workbook;
  // Others need the clipboard while the program starts and reads.
  if (const ClipboardAccess clipboard(nullptr); clipboard) {
    descriptor = clipboard.read(formatNamed(L"Object Descriptor"));
    workbook = clipboard.read(formatNamed(L"Biff8"));
  }
  const auto source = descriptor ? sourceOfCopyIn(textOf(*descriptor)) : std::nullopt;
  if (!source || !workbook) return false;
  agent.sourceOfCopy = *source;
  const std::string_view block = textOf(*workbook);
  constexpr std::size_t kExtraSectorsAt = 72, kHeader = 512;
  if (block.size() < kHeader) return false;
  // The length is given because a view made from the literal alone would end at its first zero
  // byte. compoundFileLength knows only the tables listed in the header, so a file that lists more
  // elsewhere is refused here.
  if (block.substr(kExtraSectorsAt, 4) != std::string_view("\0\0\0\0", 4)) {
    complain(L"%s", messageText(43622, L"\n选择的表太大!"));
    return false;
  }
  const auto length = compoundFileLength(block);
  if (!length) return false;
  const TemporaryFile file(L"XLS", block.substr(0, *length));
  try {
    if (file.path().isEmpty()) throw AutomationError();
    readWorkbookFile(agent, file.path());
    // True doesn't promise data: readWorkbookFile may have given up without filling sheetData, so
    // callers test that as well.
    return true;
  } catch (const AutomationError&) {
    complain(L"\nFailed!");
    return false;
  }
}

// Leaves sheetData as it was when the program doesn't start, the range can't be located or has too
// many cells. AutomationError passes through to the caller.
void readWorkbookFile(COleItemAgent& agent, const KxString& path) {
  SpreadsheetProgram program(kFirstSpreadsheetProgram);
  if (!program) {
    complain(L"%s", messageText(43620, L"\n启动Excel应用错误!"));
    return;
  }
  program.hide();
  program.allowClipboardFiles();
  const AutomationObject sheet = program.openSheet(path);
  const std::optional<CopiedRange> range = locateCopiedRange(agent, sheet);
  if (!range) return;
  constexpr std::int64_t kMostCells = 10000;
  // Widened before multiplying, since 65536 rows by 40000 columns would overflow an int. Exactly
  // 10000 cells still pass.
  if (std::int64_t{range->rowCount} * range->columnCount > kMostCells) {
    complain(L"%s", messageText(43621, L"\n选择的行或列太多!"));
    return;
  }
  readCells(agent, *range);
  SheetData& data = *agent.sheetData;
  // Rows are asked of the sheet here, not of the range's cells, so the offset has to be added. For
  // a used range that starts in row 3, 1 + 2 asks for sheet row 3 first.
  data.hiddenRows = hiddenLines(sheet.object(kRows), range->firstRow + range->rowsBefore, data.rowCount);
  data.hiddenColumns =
      hiddenLines(sheet.object(kColumns), range->firstColumn + range->columnsBefore, data.columnCount);
}

bool readWpsClipboardSheet(COleItemAgent& agent) {
  const CWaitCursor wait;
  const TemporaryFile file = copiedXmlSheet();
  if (file.path().isEmpty()) return false;
  // An extent left at 0 makes readWorkbookWithKet fall back to the used range.
  int rows = 0, columns = 0;
  readXmlTableExtent(file.path(), rows, columns);
  try {
    return readWorkbookWithKet(agent, file.path(), rows, columns);
  } catch (const AutomationError&) {
    return false;
  }
}

bool readWorkbookWithKet(COleItemAgent& agent, const KxString& path, int rows, int columns) {
  SpreadsheetProgram program(kWpsSpreadsheetProgram);
  if (!program) return false;
  program.hide();
  const AutomationObject sheet = program.openSheet(path);
  constexpr std::int64_t kMostNamed = 10000, kMostRead = 9999;
  // Captures by reference, so the second test sees the counts of the used range if they replaced
  // the given ones. An extent below 1 either way gives 0.
  const auto size = [&] { return rows < 1 || columns < 1 ? 0 : std::int64_t{rows} * columns; };
  CopiedRange range;
  range.cells = sheet.object(kCells);
  if (size() == 0 || size() > kMostNamed) {
    range.cells = sheet.object(kUsedRange);
    rows = range.cells.object(kRows).get(kCount).integer();
    columns = range.cells.object(kColumns).get(kCount).integer();
  }
  if (size() == 0 || size() > kMostRead) return false;
  range.rowCount = rows;
  range.columnCount = columns;
  readCells(agent, range);
  return true;
}
