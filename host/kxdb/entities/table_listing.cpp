/*
 * Prints a table for the user to read: size and position first, then the parts it is broken into,
 * the merged ranges, the links and at last the contents of the cells. The list() method drives
 * this, and the helpers before it return pieces of text. A piece that has something to say brings
 * its own leading blanks, and one that has nothing is empty, so the cell line joins them without
 * testing. Rows count from zero in the code and from one in the printed parts.
 */
#include "host/kxdb/color_text.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/entities/listing.h"
#include "host/kxdb/entities/table_grid.h"
#include "host/kxdb/fields/formula.h"
#include "host/kxdb/fields/formula_fields.h"
#include "host/kxdb/fields/named_cells.h"
#include "host/kxdb/fields/typed_formula.h"
#include "host/kxdb/references/link_connection.h"
#include "kxcore/print.h"
#include "kxdb/block.h"
#include "kxdb/cell_names.h"
#include "kxdb/data_link.h"
#include "kxdb/field.h"

namespace {

// What a cell's value is worked out from; empty when it is nothing but a value.
std::wstring sourceOf(KxDbObjectId fieldId) {
  const KxDbObjectPointer<KxDbField> field(fieldId);
  // A field that can't be opened counts as none, so its cell is listed like a plain value.
  const KxDbField* sole = field ? soleFieldOf(*field) : nullptr;
  if (!sole) return {};
  const FieldRequest asked = requestOf(*sole);
  return asked.evaluator == kFormulaEvaluator ? L"  =" + shownFormula(asked.request)
                                              : L"  " + std::wstring(sole->getFieldCode().view());
}

// What a cell has of its own: "middle centre, on 255,255,0, in red".
std::wstring lookOf(const KxDbTableCell& cell) {
  constexpr const wchar_t* kRows[] = {L"top", L"middle", L"bottom"};
  constexpr const wchar_t* kColumns[] = {L"left", L"centre", L"right"};
  std::wstring look;
  const auto add = [&](const std::wstring& more) { look += (look.empty() ? L"" : L", ") + more; };
  // Alignments count from 1, row by row, so 5 gives 4 / 3 = 1 and 4 % 3 = 1, "middle centre", and
  // 7 gives "bottom left". Zero means that the cell has none of its own; a value above 9 would
  // index past kRows.
  if (cell.alignment > 0)
    add(text::format(L"%s %s", kRows[(cell.alignment - 1) / 3], kColumns[(cell.alignment - 1) % 3]));
  if (cell.background == KxDb::kCellBackgroundColor) add(L"on " + colorText(cell.backgroundColor));
  for (const KxDbCellContent& content : cell.contents)
    if (!content.color.isByBlock()) add(L"in " + colorText(content.color));
  return look.empty() ? look : L"  (" + look + L")";
}

std::wstring blockIn(const KxDbCellContent& content) {
  if (content.type != KxDb::kCellContentBlock) return {};
  // A block that is gone is still listed, with an empty name.
  const auto* block = liveObject<KxDbBlockTableRecord>(content.block);
  return text::format(L"block \"%s\"", block ? block->getName() : KxString());
}

void listFragments(const TableGrid& grid) {
  const int count = static_cast<int>(grid.fragments.size());
  // The test of count is part of the loop condition, so a table in one piece prints nothing here.
  for (int i = 0; count > 1 && i < count; ++i) {
    std::wstring rows;
    for (const TableGrid::Band& band : grid.fragments[static_cast<std::size_t>(i)].bands) {
      // Bands other than the part's own rows are repeats. A part with bands 0 to 1 and 10 to 19,
      // whose own rows begin at 10, reads "rows 1 to 2 again, 11 to 20".
      const bool isOwn = band.first == grid.ownRows(i).first;
      if (!rows.empty()) rows += L", ";
      rows += text::format(isOwn ? L"%d to %d" : L"%d to %d again", band.first + 1, band.last + 1);
    }
    kxutPrintf(L"  part %d: rows %s\n", i + 1, rows);
  }
}

}  // namespace

void KxDbTable::list() const {
  KxDbEntity::list();
  listPoint(L"insertion point", position());
  kxutPrintf(L"  %d rows, %d columns, %s wide, %s high\n", numRows(), numColumns(), shownLength(width()),
             shownLength(height()));
  if (flowDirection() == kRowsRunUp) kxutPrintf(L"  rows run upward\n");
  listFragments(grid());
  for (const KxCellRange& merged : merges_) kxutPrintf(L"  merged: %s\n", rangeName(merged));
  for (const KxDbTableLink& linked : links_) {
    const KxDbObjectPointer<KxDbDataLink> link(linked.link);
    if (link)
      kxutPrintf(L"  linked: %s with %s, %s\n", rangeName(linked.range), link->name(), sourceText(*link));
  }
  // One line goes to each content, so a cell without contents isn't listed even when it has a
  // background. The look belongs to the whole cell and therefore follows the first content only.
  for (const KxDbTableCell& cell : cells_)
    for (int i = 0; i < cell.contents.length(); ++i)
      kxutPrintf(L"  %s: %s%s%s%s\n", cellName(cell.row, cell.column), blockIn(cell.contents[i]),
                 textString(cell.row, cell.column, i), sourceOf(fieldId(cell.row, cell.column, i)),
                 i == 0 ? lookOf(cell) : std::wstring());
}
