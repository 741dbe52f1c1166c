/*
 * Finds out which known formula results still hold after tables have changed, and drops the
 * others. It notes which cells each current formula reads, gathers the places whose contents may
 * differ, and follows these from reader to reader through a work list. A formula that is reached
 * loses its known result, its owner becomes due, and its own cell joins the list. Those that
 * nothing reaches get the present time. The readers have to be gathered first, since places are
 * only kept for tables that some formula reads.
 */
#include "host/kxdb/fields/unaffected_formulas.h"

#include <algorithm>

#include "host/kxdb/drawings.h"
#include "host/kxdb/entities/table_soundness.h"
#include "host/kxdb/fields/text_field.h"
#include "kxdb/field.h"
#include "kxdb/table.h"

namespace {

// All four borders belong to the range: rows 1 to 3 hold row 3 but not row 4.
bool isWithin(const EarlierCells::Place& place, const KxCellRange& cells) {
  const auto [row, column] = place;
  return row >= cells.topRow && row <= cells.bottomRow && column >= cells.leftColumn &&
         column <= cells.rightColumn;
}

// Formulas take a cell for its first content.
template <typename Visit>
void visitFields(const KxDbTable& table, Visit visit) {
  for (const KxDbTableCell& cell : table.cells())
    if (!cell.contents.isEmpty() && !cell.contents[0].field.isNull())
      visit(EarlierCells::Place(cell.row, cell.column), cell.contents[0].field);
}

}  // namespace

// The order matters: changes are looked up among the readers, and only when the list is empty do
// the readers left over count as unaffected.
void FieldResults::UnaffectedFormulas::spare() {
  findReaders();
  for (auto& [id, cells] : results_.earlierCells_)
    if (results_.hasChanged(id, results_.updated_)) findChangedCells(id);
  for (const auto& [id, table] : tables_)
    if (results_.due_.contains(id) || results_.hasChanged(id, results_.updated_)) findOtherFields(id, table);
  follow();
  results_.rewritten_.clear();
  // A formula that reads two tables may have been reached through one and still be listed under
  // the other. Its known result is gone by then, so the lookup keeps it from being spared.
  for (const auto& [id, table] : tables_)
    for (const Reader& reader : table.readers)
      if (const auto known = results_.known_.find(reader.formula); known != results_.known_.end())
        known->second.time = results_.time_;
}

// Those that were up to date and may still be so.
void FieldResults::UnaffectedFormulas::findReaders() {
  for (const auto& [formula, known] : results_.known_) {
    // Results newer than the last update are not candidates here; mayHaveChanged treats them as
    // changes for others.
    if (known.cells.empty() || known.time > results_.updated_ || results_.isOldBesideCells(known)) continue;
    for (const CellsRead& read : known.cells) {
      // The bounds start as the first range read and grow with each further one. They are final
      // after this method, and the map that reachCellOf makes relies on that.
      const auto [table, isNew] = tables_.try_emplace(read.table, ReadTable{{}, read.cells});
      table->second.readers.push_back({read.cells, formula});
      table->second.bounds = rangeAround(table->second.bounds, read.cells);
    }
  }
}

void FieldResults::UnaffectedFormulas::findChangedCells(KxDbObjectId id) {
  EarlierCells& earlier = results_.earlierCells_.at(id);
  const EarlierCells now(liveObject<KxDbTable>(id));
  const auto changes = earlier.changesTo(now);
  // The snapshot is renewed even when no formula reads the table, so that the next comparison
  // starts from now.
  earlier = now;
  const auto table = tables_.find(id);
  if (table == tables_.end()) return;
  // Without a list of single changes any cell may be another one, so each reader of the table is
  // affected.
  if (!changes) return reachAll(table->second);
  for (const Place& place : *changes) reach(id, place);
}

// Also those whose texts have changed, and those that were worked out between the updates.
void FieldResults::UnaffectedFormulas::findOtherFields(KxDbObjectId id, const ReadTable& table) {
  if (const auto* live = liveObject<KxDbTable>(id))
    visitFields(*live, [&](const Place& place, KxDbObjectId field) {
      if (isWithin(place, table.bounds) && mayHaveChanged(field)) reach(id, place);
    });
}

// A field without a known result counts as changed only if it has an evaluator; otherwise its
// children decide, at any depth.
bool FieldResults::UnaffectedFormulas::mayHaveChanged(KxDbObjectId id) const {
  if (results_.rewritten_.contains(id)) return true;
  const auto* field = liveObject<KxDbField>(id);
  if (!field) return false;
  const auto found = results_.known_.find(id.number());
  if (found == results_.known_.end()
          ? !field->evaluatorId().isEmpty()
          : found->second.time > results_.updated_ || results_.isOldBesideCells(found->second))
    return true;
  const KxArray<KxDbObjectId> children = field->childIds();
  return std::any_of(children.begin(), children.end(),
                     [this](const KxDbObjectId& child) { return mayHaveChanged(child); });
}

void FieldResults::UnaffectedFormulas::reach(KxDbObjectId id, const Place& place) {
  const auto table = tables_.find(id);
  if (table != tables_.end() && isWithin(place, table->second.bounds)) reached_.emplace_back(id, place);
}

void FieldResults::UnaffectedFormulas::reachAll(ReadTable& table) {
  // The list is emptied before its formulas are affected, so none of them is met again through
  // this table.
  for (const Reader& reader : std::exchange(table.readers, {})) affect(reader.formula);
}

// It is old from now on, and its own cell is another one.
void FieldResults::UnaffectedFormulas::affect(std::uint64_t formula) {
  // A formula whose result has already gone ends here, which also stops formulas that read one
  // another in a circle.
  if (results_.known_.erase(formula) == 0) return;
  const auto* field = liveObject<KxDbField>(KxDbObjectId(formula));
  // The formula may stand inside other fields, and the cell holds the outermost one.
  const KxDbField* outermost = field ? outermostField(*field) : nullptr;
  if (!outermost) return;
  results_.due_.insert(outermost->ownerId());
  reachCellOf(*outermost);
}

void FieldResults::UnaffectedFormulas::reachCellOf(const KxDbField& cellField) {
  const KxDbObjectId id = cellField.ownerId();
  const auto table = tables_.find(id);
  const auto* live = table == tables_.end() ? nullptr : liveObject<KxDbTable>(id);
  if (!live) return;
  auto& [readers, bounds, fields] = table->second;
  // Made once per table and only for cells within its bounds, as no reader looks at others.
  if (!fields) {
    fields.emplace();
    visitFields(*live, [&, within = bounds, all = &*fields](const Place& place, KxDbObjectId field) {
      if (isWithin(place, within)) all->emplace(field, place);
    });
  }
  if (const auto place = fields->find(cellField.objectId()); place != fields->end())
    reached_.emplace_back(id, place->second);
}

// If B1 reads A1 and C1 reads B1, a change in A1 affects the formula in B1, which puts B1 on the
// list, which affects the one in C1. A formula that reads only D1 stays among the readers.
void FieldResults::UnaffectedFormulas::follow() {
  while (!reached_.empty()) {
    const auto [id, place] = reached_.back();
    reached_.pop_back();
    // The table is there, since reach and reachCellOf add only places in tables that they have
    // found.
    std::vector<Reader>& readers = tables_.at(id).readers;
    // Readers that don't read the place come first and stay. The rest leave the list before they
    // are affected, so each is handled once per table.
    const auto first = std::partition(readers.begin(), readers.end(), [&, at = place](const Reader& reader) {
      return !isWithin(at, reader.cells);
    });
    const std::vector<Reader> affected(first, readers.end());
    readers.erase(first, readers.end());
    for (const Reader& reader : affected) affect(reader.formula);
  }
}
