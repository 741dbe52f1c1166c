#include "host/frame/pasted_text.h"

#include <algorithm>
#include <string>
#include <vector>

#include "host/host.h"
#include "host/kxcore/system.h"
#include "host/kxcore/table_service.h"
#include "kxcore/print.h"
#include "kxcore/text_editor.h"
#include "kxdb/table.h"
#include "platform/machine/lent_clipboard.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/user/input.h"

namespace {

using Cells = std::vector<std::vector<std::wstring>>;

std::vector<std::wstring> separated(std::wstring_view text, wchar_t separator) {
  std::vector<std::wstring> parts;
  for (;;) {
    const std::size_t end = text.find(separator);
    parts.emplace_back(text.substr(0, end));
    if (end == text.npos) return parts;
    text.remove_prefix(end + 1);
  }
}

Cells cellsIn(std::wstring_view text) {
  if (text.ends_with(L'\n')) text.remove_suffix(1);
  Cells cells;
  for (const std::wstring& row : separated(text, L'\n')) cells.push_back(separated(row, L'\t'));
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
  for (std::size_t i = 0; i < cells.size(); ++i) {
    const int at = row + static_cast<int>(i), end = column + static_cast<int>(cells[i].size());
    if (end > columns || (at < rows && !isFree(table, at, column, end))) return false;
  }
  // New rows come behind the last cell.
  return row + static_cast<int>(cells.size()) <= rows || isFree(table, rows - 1, 0, columns);
}

// Each cell has an edit of its own, which the keys begin.
void pasteIntoCells(const KxDbTable& table, int row, const Cells& cells) {
  User& user = Machine::current().user;
  const auto press = [&](const wchar_t* key, std::size_t times) {
    for (std::size_t i = 0; i < times; ++i) user.does(key);
  };
  for (std::size_t i = 0; i < cells.size(); ++i) {
    for (std::size_t j = 0; j < cells[i].size(); ++j) {
      if (j > 0) press(L"!key tab", 1);
      if (i > 0 || j > 0) {
        press(L"!key ctrl+a", 1);
        press(L"!key delete", 1);
      }
      if (!cells[i][j].empty()) user.does(L"!type " + cells[i][j]);
    }
    if (i + 1 == cells.size()) return;
    const std::size_t back = cells[i].size() - 1;
    if (row + static_cast<int>(i) + 1 < table.numRows()) {
      press(L"!key shift+tab", back);
      press(L"", 1);
    } else {
      press(L"!key tab", static_cast<std::size_t>(table.numColumns()) - back);
    }
  }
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
