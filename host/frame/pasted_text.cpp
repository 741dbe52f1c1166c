#include "host/frame/pasted_text.h"

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "host/host.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/table_service.h"
#include "host/kxcore/typed_text.h"
#include "kxdb/table.h"
#include "platform/machine/lent_clipboard.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/user/input.h"

namespace {

using Cells = KxArray<KxArray<KxString>>;

constexpr std::wstring_view kCellEnds = L"\t\n";

// Spreadsheets put a cell with several lines between quotation marks, and double those that it has itself.
// Takes such a cell off the text. All others stay as they are, with the marks that somebody has typed.
std::optional<std::wstring> takeCellWithLines(std::wstring_view& text) {
  constexpr std::wstring_view kNoText = L" \t\n";
  if (text.size() < 2 || text[0] != L'"' || kNoText.find(text[1]) != kNoText.npos) return std::nullopt;
  std::wstring cell;
  std::size_t at = 1;
  for (; at < text.size() && (text[at] != L'"' || text.substr(at).starts_with(L"\"\"")); ++at) {
    if (text[at] == L'"') ++at;
    cell += text[at];
  }
  const bool isEnded =
      at < text.size() && (at + 1 == text.size() || kCellEnds.find(text[at + 1]) != kCellEnds.npos);
  if (!isEnded || cell.find(L'\n') == cell.npos) return std::nullopt;
  text.remove_prefix(at + 1);
  return cell;
}

Cells cellsIn(std::wstring_view text) {
  if (text.ends_with(L'\n')) text.remove_suffix(1);
  Cells cells;
  cells.append(KxArray<KxString>());
  for (;;) {
    std::optional<std::wstring> cell = takeCellWithLines(text);
    if (!cell) {
      cell = text.substr(0, text.find_first_of(kCellEnds));
      text.remove_prefix(cell->size());
    }
    cells[cells.length() - 1].append(*cell);
    if (text.empty()) return cells;
    if (text[0] == L'\n') cells.append(KxArray<KxString>());
    text.remove_prefix(1);
  }
}

// Whether the keys lead through these cells one by one.
bool isFree(const KxDbTable& table, int row, int firstColumn, int endColumn) {
  for (int column = firstColumn; column < endColumn; ++column)
    if (table.isMergedCell(row, column) || !table.isContentEditable(row, column)) return false;
  return true;
}

bool fits(const KxDbTable& table, int row, int column, const Cells& cells) {
  if (table.flowDirection() == KxDbTable::kRowsRunUp) return false;
  const int rows = table.numRows(), columns = table.numColumns();
  for (int i = 0; i < cells.length(); ++i) {
    const int at = row + i, end = column + cells[i].length();
    if (end > columns || (at < rows && !isFree(table, at, column, end))) return false;
  }
  // New rows come behind the last cell.
  return row + cells.length() <= rows || isFree(table, rows - 1, 0, columns);
}

void press(std::vector<Step>& steps, const wchar_t* key, int times = 1) {
  for (int i = 0; i < times; ++i) steps.push_back({L"key", key});
}

// From a cell so far behind the first one of its row to the one below that, in a new row where there is none.
void goBelow(std::vector<Step>& steps, const KxDbTable& table, int row, int behindFirst) {
  if (row + 1 >= table.numRows()) return press(steps, L"tab", table.numColumns() - behindFirst);
  press(steps, L"shift+tab", behindFirst);
  steps.push_back({L"enter"});
}

// Each cell has an edit of its own, which the keys begin. The first has begun already: what stands there goes
// for an empty one, but not what the user has just typed.
void pasteIntoCells(const KxDbTable& table, int row, const Cells& cells) {
  std::vector<Step> steps;
  const auto type = [&](std::wstring_view lines) {
    for (;;) {
      const std::size_t end = std::min(lines.find(L'\n'), lines.size());
      if (end > 0) steps.push_back({L"type", std::wstring(lines.substr(0, end))});
      if (end == lines.size()) return;
      press(steps, L"alt+enter");
      lines.remove_prefix(end + 1);
    }
  };
  const bool keepsFirst = !cells[0][0].isEmpty() || hasTypedText(*table.database());
  for (int i = 0; i < cells.length(); ++i) {
    for (int j = 0; j < cells[i].length(); ++j) {
      if (j > 0) press(steps, L"tab");
      if (i > 0 || j > 0 || !keepsFirst) {
        press(steps, L"ctrl+a");
        press(steps, L"delete");
      }
      type(cells[i][j].view());
    }
    if (i + 1 < cells.length()) goBelow(steps, table, row + i, cells[i].length() - 1);
  }
  Machine::current().user.doesNext(steps);
}

// Tells the user when there is no room.
bool hasRoom(const KxDbTable& table, int row, int column, const Cells& cells) {
  if (fits(table, row, column, cells)) return true;
  kxutComplain(L"The table has no room for these cells here: %s\n", cells[0][0]);
  return false;
}

}  // namespace

bool typeRow(std::wstring_view line, std::optional<int> above) {
  const TableService& service = Host::current().tableService;
  const KxDbObjectPointer<KxDbTable> table(service.editedTable());
  const auto place = service.editedCell();
  const Cells cells = cellsIn(line);
  const int first = above.value_or(place->leftColumn);
  if (!hasRoom(*table, place->topRow + (above ? 1 : 0), first, cells)) return false;
  std::vector<Step> steps;
  if (above) goBelow(steps, *table, place->topRow, place->leftColumn - first);
  for (int i = 0; i < cells[0].length(); ++i) {
    if (i > 0) press(steps, L"tab");
    if (!cells[0][i].isEmpty()) steps.push_back({L"type", std::wstring(cells[0][i].view())});
  }
  steps.push_back({kRowEnd, std::to_wstring(first)});
  Machine::current().user.doesNext(steps);
  return true;
}

void leaveRow(int first) {
  std::vector<Step> steps;
  press(steps, L"shift+tab", Host::current().tableService.editedCell()->leftColumn - first);
  steps.push_back({L"enter"});
  Machine::current().user.doesNext(steps);
}

void pasteIntoEdit(std::wstring_view text) {
  Machine& machine = Machine::current();
  const TableService& service = Host::current().tableService;
  const KxDbObjectPointer<KxDbTable> table(service.editedTable());
  const auto place = service.editedCell();
  if (!table || !place) {
    const LentClipboard clipboard(text);
    machine.input.take({L"key", L"ctrl+v"});
    machine.pump.run();
    return;
  }
  const Cells cells = cellsIn(text);
  if (hasRoom(*table, place->topRow, place->leftColumn, cells)) pasteIntoCells(*table, place->topRow, cells);
}
