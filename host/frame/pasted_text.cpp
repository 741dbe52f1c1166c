#include "host/frame/pasted_text.h"

#include <string>
#include <vector>

#include "host/host.h"
#include "host/kxcore/system.h"
#include "host/kxcore/table_service.h"
#include "kxcore/paths.h"
#include "kxcore/print.h"
#include "kxcore/text_editor.h"
#include "kxdb/table.h"
#include "platform/machine/lent_clipboard.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/user/input.h"

namespace {

using Cells = KxArray<KxArray<KxString>>;

Cells cellsIn(std::wstring_view text) {
  if (text.ends_with(L'\n')) text.remove_suffix(1);
  Cells cells;
  for (const KxString& row : kxutSplitString(std::wstring(text).c_str(), L'\n'))
    cells.append(kxutSplitString(row, L'\t'));
  return cells;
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

// Each cell has an edit of its own, which the keys begin.
void pasteIntoCells(const KxDbTable& table, int row, const Cells& cells) {
  std::vector<Step> steps;
  const auto press = [&](const wchar_t* key, int times) {
    for (int i = 0; i < times; ++i) steps.push_back({L"key", key});
  };
  for (int i = 0; i < cells.length(); ++i) {
    for (int j = 0; j < cells[i].length(); ++j) {
      if (j > 0) press(L"tab", 1);
      if (i > 0 || j > 0) {
        press(L"ctrl+a", 1);
        press(L"delete", 1);
      }
      if (!cells[i][j].isEmpty()) steps.push_back({L"type", std::wstring(cells[i][j].view())});
    }
    if (i + 1 == cells.length()) break;
    const int back = cells[i].length() - 1;
    if (row + i + 1 < table.numRows()) {
      press(L"shift+tab", back);
      steps.push_back({L"enter"});
    } else {
      press(L"tab", table.numColumns() - back);
    }
  }
  Machine::current().user.doesNext(steps);
}

}  // namespace

void pasteIntoEdit(std::wstring_view text) {
  Machine& machine = Machine::current();
  KxDbObjectId id;
  if (const CVrTextEditor* editor = CVrSystem::instance()->textEditor()) editor->editedTable(id);
  const KxDbObjectPointer<KxDbTable> table(id);
  const auto place = Host::current().tableService.editedCell();
  if (!table || !place) {
    const LentClipboard clipboard(text);
    machine.input.take({L"key", L"ctrl+v"});
    machine.pump.run();
    return;
  }
  const Cells cells = cellsIn(text);
  if (fits(*table, place->topRow, place->leftColumn, cells))
    pasteIntoCells(*table, place->topRow, cells);
  else
    kxutPrintf(L"The table has no room for these cells here.\n");
}
