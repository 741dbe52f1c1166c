#include "host/commands/table_command.h"

#include <algorithm>
#include <optional>

#include "host/commands/new_entity.h"
#include "host/commands/own_commands.h"
#include "host/files/file_choice.h"
#include "host/host.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/selection.h"
#include "host/kxcore/table_service.h"
#include "host/kxdb/cell_writing.h"
#include "host/kxdb/formula.h"
#include "host/text/escaped_text.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/paths.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxdb/data_link.h"
#include "kxdb/dictionary.h"
#include "kxdb/field.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

namespace {

constexpr int kMostLines = 1000;

KxString askText(const wchar_t* prompt, bool allowsBlanks = false) {
  KxString text;
  return kxedGetString(allowsBlanks, prompt, text) == RTNORM ? text : KxString();
}

// A cell such as B3, or two with a colon between them.
std::optional<KxCellRange> askCells(const KxDbTable& table, const wchar_t* prompt) {
  const KxArray<KxString> names = kxutSplitString(askText(prompt), L':');
  KxCellRange range;
  const bool isRead = names.length() >= 1 && names.length() <= 2 &&
                      parseCell(names[0].view(), range.topRow, range.leftColumn) &&
                      parseCell(names.last().view(), range.bottomRow, range.rightColumn) &&
                      table.has(range.topRow, range.leftColumn) &&
                      table.has(range.bottomRow, range.rightColumn) && range.topRow <= range.bottomRow &&
                      range.leftColumn <= range.rightColumn;
  if (isRead) return range;
  kxutPrintf(L"The table has no such cells.\n");
  return std::nullopt;
}

void make(const KxGePoint3d& at) {
  constexpr double kRowHeight = 9, kColumnWidth = 40;
  constexpr int kLinesWithTitle = 3;
  int rows = 0, columns = 0;
  if (kxedGetIntInRange(L"Enter number of rows: ", 1, kMostLines, rows) != RTNORM ||
      kxedGetIntInRange(L"Enter number of columns: ", 1, kMostLines, columns) != RTNORM)
    return;
  auto table = std::make_unique<KxDbTable>();
  table->setTableStyle(kxdbHostApplicationServices()->workingDatabase()->tablestyle());
  table->setPosition(kxdbUcs2Wcs(at));
  table->setDirection(kxdbUcs2Wcs(KxGeVector3d::kXAxis));
  table->setNormal(kxdbUcs2Wcs(KxGeVector3d::kZAxis));
  table->setRowHeight(0, kRowHeight);
  table->setColumnWidth(0, kColumnWidth);
  if (table->setNumRows(rows) != Kstx::eOk || table->setNumColumns(columns) != Kstx::eOk) {
    kxutPrintf(L"A table can't have so many cells.\n");
    return;
  }
  if (rows >= kLinesWithTitle) {
    table->setCellStyle(0, -1, L"_TITLE");
    table->setCellStyle(1, -1, L"_HEADER");
  }
  draw(std::move(table));
}

// What a linked cell gets can be written to its file.
bool isLocked(const KxDbTable& table, const KxCellRange& cell) {
  const KxDb::CellState state = table.cellState(cell.topRow, cell.leftColumn);
  return state & KxDb::kCellContentLocked && !(state & KxDb::kCellLinked);
}

std::optional<KxCellRange> askOpenCell(const KxDbTable& table) {
  const auto cell = askCells(table, L"Enter cell, such as B3: ");
  if (!cell || !isLocked(table, *cell)) return cell;
  kxutPrintf(L"The cell is locked.\n");
  return std::nullopt;
}

void write(KxDbTable& table) {
  const auto cell = askOpenCell(table);
  if (!cell) return;
  const KxString text = askText(L"Enter text: ", true);
  const bool isFormula = text.view().starts_with(L'=');
  writeTyped(table, cell->topRow, cell->leftColumn, 0, isFormula ? text : escapedForContents(text.view()));
  table.growRows(cell->topRow, cell->topRow);
}

void edit(KxDbTable& table) {
  const auto cell = askOpenCell(table);
  if (cell)
    Host::current().tableService.editCell(table.objectId(), cell->topRow, cell->leftColumn, -1, 0, false,
                                          false, false);
}

// Whether something stands behind the first cell, which would go.
bool losesContents(const KxDbTable& table, const KxCellRange& merged) {
  return std::any_of(table.cells().begin(), table.cells().end(), [&](const KxDbTableCell& cell) {
    const bool isInside = cell.row >= merged.topRow && cell.row <= merged.bottomRow &&
                          cell.column >= merged.leftColumn && cell.column <= merged.rightColumn;
    const bool isFirst = cell.row == merged.topRow && cell.column == merged.leftColumn;
    return isInside && !isFirst && !cell.contents.isEmpty();
  });
}

void merge(KxDbTable& table) {
  const auto cells = askCells(table, L"Enter cells to merge, such as A1:B2: ");
  if (cells && losesContents(table, *cells) &&
      !confirm(
          L"Only the content of the first cell will be retained when the cells are merged. Do you want to "
          L"continue?"))
    return;
  if (cells &&
      table.mergeCells(cells->topRow, cells->bottomRow, cells->leftColumn, cells->rightColumn) != Kstx::eOk)
    kxutPrintf(L"Merged cells can't be cut.\n");
}

void unmerge(KxDbTable& table) {
  const auto cells = askCells(table, L"Enter merged cells, such as A1:B2: ");
  if (cells) table.unmergeCells(cells->topRow, cells->bottomRow, cells->leftColumn, cells->rightColumn);
}

void breakUp(KxDbTable& table) {
  KxArray<int> rows;
  for (const KxString& row : kxutSplitString(askText(L"Enter first row of each further part: "), L','))
    if (!row.isEmpty()) rows.append(static_cast<int>(std::wcstol(row, nullptr, 10)) - 1);
  int above = 0, below = 0;
  if (!rows.isEmpty() &&
      (kxedGetIntInRange(L"Enter number of rows to repeat above: ", 0, kMostLines, above) == RTCAN ||
       kxedGetIntInRange(L"Enter number of rows to repeat below: ", 0, kMostLines, below) == RTCAN))
    return;
  if (table.breakBefore(rows, above, below) != Kstx::eOk) kxutPrintf(L"The table can't be broken there.\n");
}

KxDbObjectPointer<KxDbDictionary> dataLinks(const KxDbDatabase& drawing) {
  const KxDbObjectPointer<KxDbDictionary> named(drawing.namedObjectsDictionaryId(), KxDb::kForWrite);
  KxDbDictionary* links = nullptr;
  if (named->getAt(kKxDbDataLinks, links, KxDb::kForWrite) == Kstx::eOk)
    return KxDbObjectPointer<KxDbDictionary>(links);
  KxDbObjectPointer<KxDbDictionary> made(new KxDbDictionary);
  named->setAt(kKxDbDataLinks, made.get());
  return made;
}

// Drawing and file can move together as long as the path starts from the drawing's folder.
KxString asLinked(const KxString& file) {
  const std::wstring_view path = file.view();
  if (path.starts_with(L'/')) return Machine::current().files.fullName(path);
  const bool isBelow = kxutPathIsRelative(file) && !path.starts_with(L'.') &&
                       path.substr(0, path.find(L'!')).find_first_of(L"\\/") != path.npos;
  return isBelow ? L".\\" + std::wstring(path) : std::wstring(path);
}

void link(KxDbTable& table) {
  const auto cells = askCells(table, L"Enter cells to link, such as A1:B2: ");
  const KxString name = cells ? askText(L"Enter name of data link: ", true) : KxString();
  if (name.isEmpty()) return;
  const auto links = dataLinks(*table.database());
  KxDbObjectId id;
  if (links->getAt(name, id) != Kstx::eOk) {
    const KxString file = askText(L"Enter file[!sheet[!range]]: ", true);
    if (file.isEmpty()) return;
    const KxDbObjectPointer<KxDbDataLink> made(new KxDbDataLink);
    made->setName(name);
    made->setDataAdapterId(L"AcExcel");
    made->setConnectionString(asLinked(file));
    links->setAt(name, made.get());
    id = made->objectId();
  }
  table.setDataLink(*cells, id, true);
}

void table() {
  constexpr int kOnDemand = 32;
  const struct {
    const wchar_t* keyword;
    void (*change)(KxDbTable&);
  } changes[] = {{L"Write", write},     {L"Edit", edit},     {L"Merge", merge},
                 {L"Unmerge", unmerge}, {L"Break", breakUp}, {L"Link", link}};
  KxGePoint3d at;
  kxedInitGet(0, L"Write Edit Merge Unmerge Break Link");
  const int status =
      kxedGetPoint(nullptr, L"Specify insertion point or [Write/Edit/Merge/Unmerge/Break/Link]: ", at);
  if (status == RTNORM) return make(at);
  if (status != RTKWORD) return;
  const std::wstring keyword = Host::current().prompts.lastInput;
  const std::vector<KxDbObjectId> chosen = Host::current().selection.ask(true);
  if (chosen.empty()) return;
  KxDbObjectPointer<KxDbTable> open(chosen.front(), KxDb::kForWrite);
  if (!open) {
    kxutPrintf(open.status() == Kstx::eOnLockedLayer ? L"The object is on a locked layer.\n"
                                                     : L"This is no table.\n");
    return;
  }
  for (const auto& [name, change] : changes)
    if (keyword == name) change(*open);
  if (keyword != L"Write") open->recompute(true);
  open.close();
  vrdbEvaluateFields(chosen.front().database(), kOnDemand, true);
}

}  // namespace

void addTableCommand(Commands& commands) { addOwnCommands(commands, {{L"TABLE", table}}); }
