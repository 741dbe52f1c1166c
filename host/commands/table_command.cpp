/*
 * The TABLE command, which makes a table at a given point or changes one that is there. The first
 * prompt decides: a point leads to make, while a keyword leads to choosing a table, which is
 * opened for writing and handed to the function listed for that keyword. Linking goes in two
 * steps, since the cells are asked for while the table is open and linkCells runs after it is
 * closed.
 */
#include "host/commands/table_command.h"

#include <algorithm>
#include <optional>

#include "host/commands/cell_operations.h"
#include "host/commands/new_entity.h"
#include "host/commands/own_commands.h"
#include "host/files/file_choice.h"
#include "host/host.h"
#include "host/kxcore/first_word.h"
#include "host/kxcore/keywords.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/selection.h"
#include "host/kxcore/table_service.h"
#include "host/kxdb/cell_writing.h"
#include "host/kxdb/entities/cell_texts.h"
#include "host/kxdb/fields/named_cells.h"
#include "host/text/escaped_text.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/paths.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxdb/field.h"

namespace {

// The most that may be typed for rows, for columns and for the rows repeated in a broken table.
constexpr int kMostLines = 1000;

void make(const KxGePoint3d& at) {
  constexpr double kRowHeight = 9, kColumnWidth = 40;
  constexpr int kLinesWithTitle = 3;
  int rows = 0, columns = 0;
  if (kxedGetIntInRange(L"Enter number of rows: ", 1, kMostLines, rows) != RTNORM ||
      kxedGetIntInRange(L"Enter number of columns: ", 1, kMostLines, columns) != RTNORM)
    return;
  auto table = std::make_unique<KxDbTable>();
  table->setTableStyle(kxdbHostApplicationServices()->workingDatabase()->tablestyle());
  // The point and the axes are given in the user's coordinates and the table takes those of the
  // world. With the user's origin moved to (10, 0, 0), the point (1, 2, 0) becomes (11, 2, 0).
  table->setPosition(kxdbUcs2Wcs(at));
  table->setDirection(kxdbUcs2Wcs(KxGeVector3d::kXAxis));
  table->setNormal(kxdbUcs2Wcs(KxGeVector3d::kZAxis));
  table->setRowHeight(0, kRowHeight);
  table->setColumnWidth(0, kColumnWidth);
  // Each number may be in range and the table still too big, as 1000 by 1000 is a million cells. A
  // refused table goes with its pointer and is not drawn.
  if (table->setNumRows(rows) != Kstx::eOk || table->setNumColumns(columns) != Kstx::eOk) {
    kxutComplain(L"A table can't have so many cells.\n");
    return;
  }
  // Three rows give a title, a header and one row for data. With two there would be no row left
  // for data, so both stay plain.
  if (rows >= kLinesWithTitle) {
    table->setCellStyle(0, -1, L"_TITLE");
    table->setCellStyle(1, -1, L"_HEADER");
  }
  draw(std::move(table));
}

// For a cell within a merged block, the block's first row and column are written back into the
// range. With A1:B2 merged, B2 thus turns into A1, and the lock is tested on that.
std::optional<KxCellRange> askOpenCell(const KxDbTable& table) {
  auto cell = askCells(table, L"Enter cell, such as B3: ");
  // What a merged block covers isn't seen, and would count in sums.
  if (cell)
    table.isMergedCell(cell->topRow, cell->leftColumn, &cell->topRow, nullptr, &cell->leftColumn, nullptr);
  if (!cell || !isCellLocked(table, *cell)) return cell;
  kxutComplain(L"The cell is locked.\n");
  return std::nullopt;
}

void write(KxDbTable& table) {
  const auto cell = askOpenCell(table);
  if (!cell) return;
  // An empty answer and a cancel differ: the first comes back as a text without characters and
  // empties the cell, the second as no text at all.
  const auto text = askText(L"Enter text, or nothing to empty the cell: ", true);
  if (!text) return;
  // A formula such as =A1+B1 goes in as typed. Other text is escaped, so that signs with a meaning
  // in cell contents stand for themselves. The equals sign has to be the very first character.
  const bool isFormula = text->view().starts_with(L'=');
  writeTyped(table, cell->topRow, cell->leftColumn, 0, isFormula ? *text : escapedForContents(text->view()));
  // Comes after the writing, since the row is fitted to what the cell holds now.
  table.growRows(cell->topRow, cell->topRow);
}

void edit(KxDbTable& table) {
  const auto cell = askOpenCell(table);
  if (cell)
    Host::current().tableService.editCell(table.objectId(), cell->topRow, cell->leftColumn, -1, 0, false,
                                          false, true);
}

// Whether something stands behind the first cell, which would go.
bool losesContents(const KxDbTable& table, const KxCellRange& merged) {
  return std::any_of(table.cells().begin(), table.cells().end(), [&](const KxDbTableCell& cell) {
    const bool isInside = cell.row >= merged.topRow && cell.row <= merged.bottomRow &&
                          cell.column >= merged.leftColumn && cell.column <= merged.rightColumn;
    // The first cell keeps its content, so for A1:B2 a text in A1 doesn't count, but one in B2
    // does.
    const bool isFirst = cell.row == merged.topRow && cell.column == merged.leftColumn;
    return isInside && !isFirst && !cell.contents.isEmpty();
  });
}

// The question comes up when a content would be lost, so merging empty cells needs no answer.
void merge(KxDbTable& table) {
  const auto cells = askCells(table, L"Enter cells to merge, such as A1:B2: ");
  if (cells && losesContents(table, *cells) &&
      !confirm(
          L"Only the content of the first cell will be retained when the cells are merged. Do you want to "
          L"continue?"))
    return;
  if (!cells) return;
  if (table.mergeCells(cells->topRow, cells->bottomRow, cells->leftColumn, cells->rightColumn) != Kstx::eOk)
    kxutComplain(L"Merged cells can't be cut.\n");
  table.growRows(cells->topRow, cells->bottomRow);
}

void unmerge(KxDbTable& table) {
  const auto cells = askCells(table, L"Enter merged cells, such as A1:B2: ");
  if (!cells) return;
  // A merged block may reach beyond the typed cells, and its rows need fitting as well. With A1:A3
  // merged and A2 typed, top goes from 1 to 0 and bottom from 1 to 2. This must be worked out
  // before the blocks are taken apart, as blockAt can't find them afterwards.
  int top = cells->topRow, bottom = cells->bottomRow;
  for (int column = cells->leftColumn; column <= cells->rightColumn; ++column) {
    top = std::min(top, blockAt(table, cells->topRow, column).topRow);
    bottom = std::max(bottom, blockAt(table, cells->bottomRow, column).bottomRow);
  }
  table.unmergeCells(cells->topRow, cells->bottomRow, cells->leftColumn, cells->rightColumn);
  table.growRows(top, bottom);
}

void breakUp(KxDbTable& table) {
  const auto typed = askText(L"Enter first row of each further part, or nothing for one part: ");
  if (!typed) return;
  // The user counts rows from 1 and the table from 0, so "5,9" becomes 4 and 8. An empty answer
  // leaves the list empty, which asks for one part and skips the questions on repeated rows.
  KxArray<int> rows;
  for (const KxString& row : kxutSplitString(*typed, L','))
    if (!row.isEmpty()) rows.append(static_cast<int>(std::wcstol(row, nullptr, 10)) - 1);
  int above = 0, below = 0;
  // A cancel is the one status that stops here. With others the command goes on, which is why both
  // numbers start at 0.
  if (!rows.isEmpty() &&
      (kxedGetIntInRange(L"Enter number of rows to repeat above: ", 0, kMostLines, above) == RTCAN ||
       kxedGetIntInRange(L"Enter number of rows to repeat below: ", 0, kMostLines, below) == RTCAN))
    return;
  if (table.breakBefore(rows, above, below) != Kstx::eOk) kxutComplain(L"The table can't be broken there.\n");
  table.recompute(true);
}

// Gives back what is to be linked instead of linking it, as the table is still open here. Without
// cells the link is null, and the caller does nothing.
CellsToLink link(KxDbTable& table) {
  const auto cells = askCells(table, L"Enter cells to link, such as A1:B2: ");
  return cells ? askLink(table, *cells) : CellsToLink();
}

// Whether the line goes on with the table instead of its cells. Rows, as in "3,5", look like a point.
bool namesTable(const std::wstring& keyword) {
  const std::wstring rest = restOfLine();
  const std::wstring_view word = text::trim(rest);
  // After Write, "B3" is a cell, so the objects chosen beforehand still count, while "10,20" is
  // taken as a point that picks the table. Break is left out because its answer is a list of rows,
  // which looks the same as a point.
  return keyword != L"Break" && !word.empty() &&
         !parseCells(halfWidth(word.substr(0, word.find_first_of(User::kBlanks))));
}

void table() {
  const struct {
    const wchar_t* keyword;
    void (*change)(KxDbTable&);
  } changes[] = {
      {L"Write", write}, {L"Edit", edit}, {L"Merge", merge}, {L"Unmerge", unmerge}, {L"Break", breakUp}};
  KxGePoint3d at;
  kxedInitGet(0, L"Write Edit Merge Unmerge Break Link");
  const int status =
      kxedGetPoint(nullptr, L"Specify insertion point or [Write/Edit/Merge/Unmerge/Break/Link]: ", at);
  if (status == RTNORM) return make(at);
  if (status != RTKWORD) return;
  // Read before the next prompt, since it holds the last input.
  const std::wstring keyword = Host::current().prompts.lastInput;
  Selection& selection = Host::current().selection;
  // What was chosen beforehand would be taken in place of the table that the line names.
  if (namesTable(keyword)) selection.offered.clear();
  const std::vector<KxDbObjectId> chosen =
      selection.ask(true, L"Select objects: ", Selection::isOfKind<KxDbTable>);
  if (chosen.empty()) return;
  KxDbObjectPointer<KxDbTable> open(chosen.front(), KxDb::kForWrite);
  if (!open) {
    kxutComplain(open.status() == Kstx::eOnLockedLayer ? L"The object is on a locked layer.\n"
                                                       : L"This is no table.\n");
    return;
  }
  // Link has no entry in the list, so no function runs for it here.
  for (const auto& [name, change] : changes)
    if (keyword == name) change(*open);
  const CellsToLink wanted = keyword == L"Link" ? link(*open) : CellsToLink();
  // linkCells then doesn't meet a table that is still held open for writing by this command.
  open.close();
  if (!wanted.link.isNull()) linkCells(wanted);
}

}  // namespace

void addTableCommand(Commands& commands) { addOwnCommands(commands, {{L"TABLE", table}}); }
