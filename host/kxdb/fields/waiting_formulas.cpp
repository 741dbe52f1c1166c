/*
 * Tries formulas without a result again as though their empty cells held numbers, and collects
 * those that then have one. FilledCells does the counting for formulaValue, and takes formulas
 * already collected for numbers too. Passes are repeated until one finds nothing new, since each
 * find may help another formula.
 */
#include "host/kxdb/fields/waiting_formulas.h"

#include <algorithm>
#include <vector>

#include "host/kxdb/drawings.h"
#include "host/kxdb/fields/field_evaluators.h"
#include "host/kxdb/fields/formula.h"
#include "host/kxdb/fields/formula_fields.h"
#include "kxdb/field.h"
#include "kxdb/table.h"

namespace {

// Counts cells as if somebody had filled in those that are empty.
class FilledCells {
 public:
  // The set is held by reference, so formulas found later in a pass see those found before them.
  FilledCells(const KxDbField& formula, const FormulaFields& waiting)
      : ownTable_(tableOfFormula(formula)), waiting_(waiting) {}

  // Answers false where the cells can't be counted: the table is gone, a corner lies outside it,
  // or a cell has neither a value nor a waiting formula.
  bool operator()(const FormulaCells& named, FormulaTotal& total) {
    const auto* table = liveObject<KxDbTable>(named.table.isNull() ? ownTable_ : named.table);
    const KxCellRange& range = named.range;
    if (!table || !table->has(range.topRow, range.leftColumn) ||
        !table->has(range.bottomRow, range.rightColumn))
      return false;
    const int numbersBefore = total.numbers;
    // Starts with all places in the range and loses one for each cell with contents. Three rows by
    // one column with two texts leave 1.
    int empty = (range.bottomRow - range.topRow + 1) * (range.rightColumn - range.leftColumn + 1);
    for (int row = range.topRow; row <= range.bottomRow; ++row)
      for (auto cell = table->cells().from(row, range.leftColumn);
           cell != table->cells().end() && cell->row == row && cell->column <= range.rightColumn; ++cell) {
        if (cell->contents.isEmpty()) continue;
        --empty;
        if (!add(*table, *cell, total)) return false;
      }
    // One number is enough for a range, and none is made up where it already has one or has no
    // room for one.
    if (total.numbers == numbersBefore && empty > 0) total.add(someNumber());
    return true;
  }

 private:
  bool add(const KxDbTable& table, const KxDbTableCell& cell, FormulaTotal& total) {
    const auto value = countedValue(table, cell);
    // A text has a value but no number: it is noted as text and the count goes on. Only a cell
    // with neither stops it.
    const auto number = value             ? numberOf(*value)
                        : isWaiting(cell) ? std::optional(someNumber())
                                          : std::nullopt;
    if (number)
      total.add(*number);
    else
      total.hasTexts = true;
    return value || number;
  }

  bool isWaiting(const KxDbTableCell& cell) const {
    // The caller has made sure that there is a first content.
    const auto* field = liveObject<KxDbField>(cell.contents[0].field);
    const KxDbField* formula = field ? soleFieldOf(*field) : nullptr;
    return formula && waiting_.contains(formula->objectId());
  }

  // Another one each time, since a difference may be divided by.
  FormulaResult someNumber() { return {static_cast<double>(++given_)}; }

  const KxDbObjectId ownTable_;
  const FormulaFields& waiting_;
  int given_ = 0;
};

}  // namespace

FormulaFields waitingForNumbers(const FormulaFields& withoutResult) {
  FormulaFields waiting;
  std::vector<KxDbObjectId> others(withoutResult.begin(), withoutResult.end());
  // Starts one above the size so that the first pass runs; a pass that removes nothing ends the
  // loop.
  for (std::size_t before = others.size() + 1; others.size() < before;) {
    before = others.size();
    std::erase_if(others, [&](KxDbObjectId id) {
      // Each id has to name a live field.
      const auto& formula = *liveObject<KxDbField>(id);
      FilledCells cells(formula, waiting);
      const bool isWaiting = formulaValue(requestOf(formula).request, std::ref(cells)).has_value();
      if (isWaiting) waiting.insert(id);
      // If the first of three counts the second and that one the third, the first pass finds only
      // the third. Turned round, the second pass finds both others.
      return isWaiting;
    });
    // Each may count the one above it, or below.
    std::reverse(others.begin(), others.end());
  }
  return waiting;
}
