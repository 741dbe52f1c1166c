#include "host/frame/pasted_text.h"

#include <algorithm>
#include <optional>
#include <sstream>
#include <string>
#include <vector>

#include "host/host.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/table_service.h"
#include "host/kxcore/typed_text.h"
#include "host/kxdb/entities/cell_texts.h"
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

CellInTable firstOf(const KxCellRange& block) { return {block.topRow, block.leftColumn}; }

bool isHidden(const KxDbTable& table, const CellInTable& cell) {
  return firstOf(blockAt(table, cell.row, cell.column)) != cell;
}

// Hidden cells have room for nothing, which is what spreadsheets have there.
bool fits(const KxDbTable& table, const CellInTable& place, const Cells& cells) {
  if (table.flowDirection() == KxDbTable::kRowsRunUp) return false;
  for (int i = 0; i < cells.length(); ++i)
    for (int j = 0; j < cells[i].length(); ++j) {
      const CellInTable cell{place.row + i, place.column + j};
      if (cell.column >= table.numColumns()) return false;
      if (cell.row >= table.numRows()) continue;
      const bool isFree =
          isHidden(table, cell) ? cells[i][j].isEmpty() : table.isContentEditable(cell.row, cell.column);
      if (!isFree) return false;
    }
  return true;
}

void press(std::vector<Step>& steps, const wchar_t* key) { steps.push_back({L"key", key}); }

void goTo(std::vector<Step>& steps, const CellInTable& cell) {
  steps.push_back({kCellStep, cell.asArgument()});
}

// Tab adds a row behind the last cell that can be edited.
void addRow(std::vector<Step>& steps, const KxDbTable& table, int row) {
  CellInTable last{row - 1, table.numColumns() - 1};
  const auto isOpen = [&] {
    return last.row >= table.numRows() ||
           (!isHidden(table, last) && table.isContentEditable(last.row, last.column));
  };
  while (last != CellInTable{0, 0} && !isOpen())
    last = last.column > 0 ? CellInTable{last.row, last.column - 1}
                           : CellInTable{last.row - 1, table.numColumns() - 1};
  goTo(steps, last);
  press(steps, L"tab");
}

// Where a line goes that follows on a row, which has begun in the cell above. Beside a merged cell that
// reaches further down stand those lines that have nothing for it. A line without tabs goes where Enter
// leads.
CellInTable placeBelow(const KxDbTable& table, const CellInTable& above, const KxArray<KxString>& line) {
  CellInTable below{above.row + 1, above.column};
  if (line[0].isEmpty()) return below;
  while (blockAt(table, below.row, below.column).topRow < below.row) ++below.row;
  return line.length() == 1 ? firstOf(blockAt(table, below.row, below.column)) : below;
}

// Each cell has an edit of its own. The first has begun already: what stands there goes for an empty one, but
// not what the user has just typed.
void pasteIntoCells(const KxDbTable& table, const CellInTable& place, const Cells& cells) {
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
    if (place.row + i >= table.numRows()) addRow(steps, table, place.row + i);
    for (int j = 0; j < cells[i].length(); ++j) {
      const CellInTable cell{place.row + i, place.column + j};
      if (isHidden(table, cell)) continue;
      goTo(steps, cell);
      if (cell != place || !keepsFirst) {
        press(steps, L"ctrl+a");
        press(steps, L"delete");
      }
      type(cells[i][j].view());
    }
  }
  Machine::current().user.doesNext(steps);
}

// Tells the user when there is no room.
bool hasRoom(const KxDbTable& table, const CellInTable& place, const Cells& cells) {
  if (fits(table, place, cells)) return true;
  kxutComplain(L"The table has no room for these cells here: %s\n", cells[0][0]);
  return false;
}

}  // namespace

std::wstring CellInTable::asArgument() const { return text::format(L"%d %d", row, column); }

CellInTable CellInTable::of(const Step& step) {
  CellInTable cell;
  std::wistringstream(step.argument) >> cell.row >> cell.column;
  return cell;
}

bool hasRowBelow(const KxDbTable& table, const CellInTable& first) {
  return blockAt(table, first.row, first.column).bottomRow + 1 < table.numRows();
}

bool typeRow(std::wstring_view line, const std::optional<CellInTable>& above) {
  const TableService& service = Host::current().tableService;
  const KxDbObjectPointer<KxDbTable> table(service.editedTable());
  const Cells cells = cellsIn(line);
  const CellInTable place = above ? placeBelow(*table, *above, cells[0]) : firstOf(*service.editedCell());
  if (!hasRoom(*table, place, cells)) return false;
  std::vector<Step> steps;
  if (place.row >= table->numRows()) addRow(steps, *table, place.row);
  for (int i = 0; i < cells[0].length(); ++i) {
    if (cells[0][i].isEmpty()) continue;
    goTo(steps, {place.row, place.column + i});
    steps.push_back({L"type", std::wstring(cells[0][i].view())});
  }
  const CellInTable first{place.row, above ? above->column : place.column};
  steps.push_back({kRowEnd, first.asArgument()});
  Machine::current().user.doesNext(steps);
  return true;
}

void leaveRow(const CellInTable& first) {
  const KxDbObjectPointer<KxDbTable> table(Host::current().tableService.editedTable());
  std::vector<Step> steps;
  goTo(steps, firstOf(blockAt(*table, first.row, first.column)));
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
  if (hasRoom(*table, firstOf(*place), cells)) pasteIntoCells(*table, firstOf(*place), cells);
}
