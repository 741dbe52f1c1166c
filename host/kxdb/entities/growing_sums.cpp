/*
 * Decides whether a range that a formula sums takes in new lines put at index_, at its end or at
 * its start. The constructor notes where the table's fields stand and which ranges grow at their
 * end, and isRightBefore leaves lines to those that stand side by side with its own range. Whether
 * lines are rows or columns is decided only by the member pointers first_ and last_.
 */
#include "host/kxdb/entities/growing_sums.h"

#include <algorithm>

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/entities/range_pieces.h"
#include "host/kxdb/entities/table_soundness.h"
#include "host/kxdb/fields/text_field.h"
#include "kxdb/database.h"
#include "kxdb/field.h"

GrowingSums::GrowingSums(const KxDbTable& table, int KxCellRange::*first, int KxCellRange::*last, int index)
    : first_(first), last_(last), index_(index), table_(table.objectId()), merges_(table.merges()) {
  if (!table.database()) return;
  for (const KxDbTableCell& cell : table.cells())
    for (const KxDbCellContent& content : cell.contents)
      if (!content.field.isNull()) places_.emplace(content.field, cellAt(cell.row, cell.column));
  // places_ has to be complete by now, since isRightBehind looks up the formula's own cell in it.
  for (const KxDbObjectId id : table.database()->state().fields)
    if (const auto* formula = liveObject<KxDbField>(id))
      for (const NamedByFormula& named : cellsNamedBy(*formula))
        if (isRightBehind(*formula, named)) growing_.push_back(named.cells);
}

bool GrowingSums::isRightBehind(const KxDbField& formula, const NamedByFormula& named) const {
  // A range of rows 1 to 3 grows at index 4, or at index 6 if a merged block shows its last cell
  // down to row 5.
  return mayGrow(formula, named) && lastShown(named.cells) + 1 == index_ &&
         std::none_of(named.sum.begin(), named.sum.end(), [&](const KxCellRange& other) {
           // Of several ranges in one sum that stand one behind the other, only the last may grow.
           return areSideBySide(other, named.cells) && other.*last_ > named.cells.*last_;
         });
}

bool GrowingSums::isRightBefore(const KxDbField& formula, const NamedByFormula& named) const {
  const auto isBefore = [&](const KxCellRange& other) {
    return areSideBySide(other, named.cells) && other.*first_ < named.cells.*first_;
  };
  return named.cells.*first_ == index_ && mayGrow(formula, named) && cellOf(formula).*first_ != index_ &&
         std::none_of(named.sum.begin(), named.sum.end(), isBefore) &&
         std::none_of(growing_.begin(), growing_.end(),
                      [&](const KxCellRange& other) { return areSideBySide(other, named.cells); });
}

bool GrowingSums::mayGrow(const KxDbField& formula, const NamedByFormula& named) const {
  // A formula that stands in the last line it counts is a running total. One outside the table has
  // line -1 here, which no range ends with.
  return named.table == table_ && !named.sum.empty() && cellOf(formula).*first_ != named.cells.*last_ &&
         (named.cells.*first_ < named.cells.*last_ || countsSingleCells(formula));
}

// As totals do below the only row that is left. All of a formula's sums grow then, or none.
bool GrowingSums::countsSingleCells(const KxDbField& formula) const {
  const KxCellRange own = cellOf(formula);
  bool isBeside = false;
  for (const NamedByFormula& named : cellsNamedBy(formula)) {
    if (named.sum.empty()) continue;
    const bool isCell = isRangeWithin(named.cells, firstOf(named.cells)) && !named.isRunning;
    // A single line of several cells is a sum along that line, so one such range rules out growing
    // for the whole formula.
    if (named.cells.*first_ == named.cells.*last_ && !isCell) return false;
    isBeside = isBeside || areSideBySide(own, named.cells);
  }
  return isBeside;
}

KxCellRange GrowingSums::cellOf(const KxDbField& formula) const {
  // A formula may be nested in another field, while cells name only the outermost one.
  const KxDbField* whole = outermostField(formula);
  const auto found = whole ? places_.find(whole->objectId()) : places_.end();
  return found == places_.end() ? cellAt(-1, -1) : found->second;
}

// Merged cells go on below the first one, which holds what they show. Beside those that are narrower than the
// range stand cells that it doesn't count.
int GrowingSums::lastShown(const KxCellRange& cells) const {
  int last = cells.*last_;
  for (const KxCellRange& block : merges_) {
    KxCellRange line = cells;
    line.*first_ = line.*last_ = block.*first_;
    // The range's whole width has to lie in the block's first line: for columns 0 to 1, a block
    // over column 0 alone doesn't move the end.
    if (isRangeWithin(firstOf(block), cells) && isRangeWithin(line, block))
      last = std::max(last, block.*last_);
  }
  return last;
}

bool GrowingSums::areSideBySide(KxCellRange one, KxCellRange other) const {
  for (KxCellRange* range : {&one, &other}) range->*first_ = range->*last_ = 0;
  return doRangesMeet(one, other);
}
