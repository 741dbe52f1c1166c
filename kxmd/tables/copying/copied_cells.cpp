/*
 * Remembers the cells copied last, with the codes of their fields and the objects that these name,
 * and gives them back after a paste. The constructor takes this down from the open table. Later
 * calls count only while the record on the clipboard names the same clip drawing and the pasted
 * range is the remembered one, so the range has to be normalized in both places.
 */
#include "tables/copying/copied_cells.h"

#include "kxdb/field.h"
#include "kxdb/open.h"
#include "tables/cells/cell_queries.h"
#include "tables/copying/copy_record.h"
#include "tables/copying/pasted_cells.h"

CopiedCells copiedCells;

namespace {

// With those inside them.
KxArray<KxDbObjectId> fieldsIn(const KxDbTable& table, int row, int column) {
  // The contents' own fields come first, then the children, level by level, as the list grows
  // while it is walked. Contents with fields A and B, where A has the child C, give A, B, C. A
  // null id keeps its place, because restoreFields matches by position.
  KxArray<KxDbObjectId> fields;
  for (int i = 0; i < table.numContents(row, column); ++i) fields.append(table.fieldId(row, column, i));
  for (int i = 0; i < fields.length(); ++i)
    if (const KxDbObjectPointer<KxDbField> field(fields[i]); field)
      for (const KxDbObjectId& child : field->childIds()) fields.append(child);
  return fields;
}

}  // namespace

CopiedCells::CopiedCells(KxDbObjectId table, const TableCellRange& range, const KxString& clipDrawing)
    : table_(table), clipDrawing_(clipDrawing) {
  // An unset range gives a null id, so nothing opens and the object stays without cells.
  const KxDbObjectPointer<KxDbTable> source(hasUnsetSide(range) ? KxDbObjectId() : table);
  if (!source) return;
  range_ = normalizedCellRange(*source, range);
  forEachCellInRange(range_, [&](const TableCellRange& cell) {
    std::vector<Source> sources;
    bool doesNameObjects = false;
    for (const KxDbObjectId& id : fieldsIn(*source, cell.topRow, cell.leftColumn)) {
      const KxDbObjectPointer<KxDbField> field(id);
      // An entry is made even for a field that doesn't open, so that later ones keep their index.
      Source& kept = sources.emplace_back();
      if (field) kept = {field->getFieldCode(), kxdbGetFieldObjectIds(field.get())};
      doesNameObjects |= !kept.objects.isEmpty();
    }
    // A cell whose fields name no objects lost nothing on the clipboard and gets no entry.
    if (doesNameObjects) fields_[{cell.topRow, cell.leftColumn}] = std::move(sources);
    return true;
  });
}

bool CopiedCells::isOnClipboard() const {
  KxString clipDrawing, wholeTable;
  TableCellRange range;
  // Read afresh on each call, so a later copy with another clip drawing ends the match at once.
  return readTableCopyRecord(clipDrawing, wholeTable, range) && clipDrawing == clipDrawing_;
}

KxDbObjectId CopiedCells::tableOfMovedCells(const KxDbTable& target, const TableCellRange& from) const {
  if (!areCut_ || range_ != from || !isOnClipboard()) return {};
  // The target is already open for writing and can't be opened a second time, so it is used
  // directly when the cells came from it.
  const KxDbObjectPointer<KxDbTable> other(table_ == target.objectId() ? KxDbObjectId() : table_);
  const KxDbTable* table = table_ == target.objectId() ? &target : other.get();
  const bool areEmpty =
      table && isRangeInsideTable(from, *table) && !forEachCellInRange(from, [&](const TableCellRange& cell) {
        return table->numContents(cell.topRow, cell.leftColumn) > 0;
      });
  return areEmpty ? table_ : KxDbObjectId();
}

void CopiedCells::restoreFields(const KxDbTable& target, const TableCellRange& from,
                                const TableCellRange& selected) const {
  // Object ids hold only in their own drawing, so a paste into another one gets nothing back.
  if (table_.database() != target.database() || range_ != from || !isOnClipboard()) return;
  forEachPastedCell(target, from, selected, [&](int row, int column, int fromRow, int fromColumn) {
    const auto sources = fields_.find({fromRow, fromColumn});
    if (sources == fields_.end()) return;
    const KxArray<KxDbObjectId> fields = fieldsIn(target, row, column);
    // Both lists come from fieldsIn, so equal positions mean the same field. The shorter list sets
    // the end, in case the pasted cell has fewer fields.
    for (std::size_t i = 0; i < sources->second.size() && static_cast<int>(i) < fields.length(); ++i) {
      const auto& [code, objects] = sources->second[i];
      // Fields that named no objects are passed over and keep what the paste gave them.
      const KxDbObjectPointer<KxDbField> field(
          objects.isEmpty() ? KxDbObjectId() : fields[static_cast<int>(i)], KxDb::kForWrite);
      if (!field) continue;
      field->setFieldCode(code);
      kxdbSetFieldObjectIds(field.get(), objects);
    }
  });
}
