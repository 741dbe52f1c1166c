/*
 * Evaluates formulas over cells of tables, after the formulas in those cells. evaluateFormula
 * first looks for a result in the memory that a FormulaMemory has put on the host, or else starts
 * an empty one for this call. What is not known goes to a FormulaChain, which attempts a formula,
 * notes the unknown ones that it met, works these out and attempts it again. In the memory a
 * nullopt stands for a formula that failed, while a missing entry means that it was not worked out
 * yet.
 */
#include "host/kxdb/formula_fields.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "host/host.h"
#include "host/kxdb/formula.h"
#include "host/kxdb/text_field.h"
#include "kxdb/field.h"
#include "kxdb/table.h"

namespace {

// Works out a formula after all those that it depends on, however many follow from one another.
class FormulaChain {
 public:
  FormulaChain(std::map<KxDbObjectId, std::optional<double>>& known, const KxDbDatabase* drawing)
      : known_(known), drawing_(drawing) {}

  // An attempt that leaves something in wanted_ was made without those cells, so its value is
  // thrown away. The asked field counts as started, so a formula that leads back to it is found to
  // be circular.
  std::optional<double> valueOf(std::wstring_view request, const KxDbField& field) {
    started_.insert(field.objectId());
    for (;;) {
      const auto value = attempt(request, field);
      if (wanted_.empty()) return value;
      workOutWanted();
    }
  }

 private:
  std::optional<double> attempt(std::wstring_view request, const KxDbField& field) {
    const KxDbObjectId ownTable = objectWithField(field);
    return formulaValue(request, [&](const FormulaCells& cells) {
      // Cells named without a table belong to the table that holds the field itself.
      const KxDbObjectId id = cells.table.isNull() ? ownTable : cells.table;
      const auto* table = liveObject<KxDbTable>(id);
      return table && id.database() == drawing_ ? valuesOf(*table, cells) : std::nullopt;
    });
  }

  std::optional<std::vector<KxValue>> valuesOf(const KxDbTable& table, const FormulaCells& wanted) {
    const KxCellRange& range = wanted.range;
    if (!table.has(range.topRow, range.leftColumn) || !table.has(range.bottomRow, range.rightColumn))
      return std::nullopt;
    std::vector<KxValue> values;
    const KxArray<KxDbTableCell>& cells = table.cells();
    // The binary search needs the cells in rising order of rows. Columns are tested one by one in
    // the loop.
    auto cell = std::lower_bound(cells.begin(), cells.end(), range.topRow,
                                 [](const KxDbTableCell& a, int row) { return a.row < row; });
    for (; cell != cells.end() && cell->row <= range.bottomRow; ++cell) {
      if (cell->column < range.leftColumn || cell->column > range.rightColumn || cell->contents.isEmpty())
        continue;
      const auto* field = liveObject<KxDbField>(cell->contents[0].field);
      const KxDbField* sole = field ? soleFieldOf(*field) : nullptr;
      if (!sole || requestOf(*sole).evaluator != kFormulaEvaluator) {
        values.push_back(table.value(cell->row, cell->column));
      } else if (const auto found = known_.find(sole->objectId()); found == known_.end()) {
        // Goes on after an unknown formula, so that one attempt gathers all that the range lacks.
        // The gap in the values does no harm, as the attempt is repeated.
        wanted_.push_back(sole->objectId());
      } else if (found->second) {
        KxValue value(*found->second);
        value.setFormat(sole->getFormat());
        values.push_back(value);
      } else {
        // A failed formula fails those that refer to it.
        return std::nullopt;
      }
    }
    return values;
  }

  // A formula that is wanted again before it is done depends on itself.
  void workOutWanted() {
    // A stack, of which the last is tried first. A formula that wants others stays below them and
    // is tried again once they are known: if A needs B and B needs C, it grows from A to A, B, C
    // and is then emptied from C back to A.
    std::vector<KxDbObjectId> waiting;
    waiting.swap(wanted_);
    while (!waiting.empty()) {
      const KxDbObjectId id = waiting.back();
      // Takes off what was just finished, and also repeats, for a formula may be wanted from
      // several places.
      if (known_.contains(id)) {
        waiting.pop_back();
        continue;
      }
      const auto& field = *liveObject<KxDbField>(id);
      started_.insert(id);
      const auto value = attempt(requestOf(field).request, field);
      if (wanted_.empty()) known_[id] = value;
      for (const KxDbObjectId& next : wanted_) {
        // Started but not known means that it still waits further down the stack. The nullopt ends
        // the circle: the others in it fail at their next attempt.
        if (started_.contains(next))
          known_[next] = std::nullopt;
        else
          waiting.push_back(next);
      }
      wanted_.clear();
    }
  }

  std::map<KxDbObjectId, std::optional<double>>& known_;
  const KxDbDatabase* drawing_;
  std::set<KxDbObjectId> started_;
  std::vector<KxDbObjectId> wanted_;  // by the last attempt
};

}  // namespace

FieldResult evaluateFormula(std::wstring_view request, const EvaluatedField& asked) {
  const KxDbField& field = asked.field;
  constexpr double kLargestInteger = 1e9;
  std::map<KxDbObjectId, std::optional<double>> own;
  auto* shared = Host::current().fieldEvaluators.knownFormulas;
  auto& known = shared ? *shared : own;
  const auto found = known.find(field.objectId());
  const auto value =
      found == known.end() ? FormulaChain(known, asked.drawing).valueOf(request, field) : found->second;
  // Fields outside a drawing have no id and would all share one entry, so their results are not
  // kept.
  if (!field.objectId().isNull()) known[field.objectId()] = value;
  if (!value) return {Kstx::eInvalidInput, field.objectId().isNull() ? KxValue() : KxValue(L"####")};
  // Whole numbers below the limit become an int: 3.0 gives 3, while 2.5 and 1e9 stay double.
  if (*value == std::round(*value) && std::abs(*value) < kLargestInteger) return static_cast<int>(*value);
  return *value;
}

// An inner memory starts empty and hides the outer one until it ends, so memories must end in the
// reverse order of their beginning.
FormulaMemory::FormulaMemory() : outer_(Host::current().fieldEvaluators.knownFormulas) {
  Host::current().fieldEvaluators.knownFormulas = &known_;
}
FormulaMemory::~FormulaMemory() { Host::current().fieldEvaluators.knownFormulas = outer_; }

const KxDbField* soleFieldOf(const KxDbField& cellField) {
  const KxString code = cellField.getFieldCode();
  const FieldPlaceholder place = leadingPlaceholder(code.view());
  const KxArray<KxDbObjectId> children = cellField.childIds();
  // The placeholder must make up the whole code, so a cell with text beside the field gives null.
  if (place.length == 0 || place.length != code.view().size() || place.child >= children.length())
    return nullptr;
  return liveObject<KxDbField>(children[place.child]);
}
