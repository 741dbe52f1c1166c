#include "host/kxdb/fields/formula_fields.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <utility>

#include "host/host.h"
#include "host/kxdb/cell_values.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/fields/field_evaluators.h"
#include "host/kxdb/fields/formula.h"
#include "host/kxdb/fields/text_field.h"
#include "host/kxdb/typed_numbers.h"
#include "host/kxdb/value_format.h"
#include "kxdb/field.h"
#include "kxdb/table.h"

namespace {

std::map<KxDbObjectId, std::optional<double>>& knownFormulas() {
  return Host::current().fieldEvaluators.knownFormulas;
}

bool hasFailed(const KxDbField& field) {
  return field.state() & KxDbField::kEvaluated && field.value().isEmpty();
}

// Of a formula that was copied without it.
bool isTableMissing(const KxDbField& field) {
  return !field.value().isEmpty() && kxdbGetFieldObjectIds(&field).contains(KxDbObjectId());
}

// Works out a formula after all those that it depends on, however many follow from one another.
class FormulaChain {
 public:
  explicit FormulaChain(const KxDbDatabase* drawing) : drawing_(drawing) {}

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
    if (isTableMissing(field)) return shownNumber(lastResult(field, Kstx::eNullObjectId).value);
    const KxDbObjectId ownTable = objectWithField(field);
    return formulaValue(request, [&](const FormulaCells& cells) {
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
    auto cell = std::lower_bound(cells.begin(), cells.end(), range.topRow,
                                 [](const KxDbTableCell& a, int row) { return a.row < row; });
    for (; cell != cells.end() && cell->row <= range.bottomRow; ++cell) {
      if (cell->column < range.leftColumn || cell->column > range.rightColumn || cell->contents.isEmpty())
        continue;
      const auto* field = liveObject<KxDbField>(cell->contents[0].field);
      const KxDbField* sole = field ? soleFieldOf(*field) : nullptr;
      if (sole && hasFailed(*sole)) return std::nullopt;
      if (!sole || requestOf(*sole).evaluator != kFormulaEvaluator) {
        const KxValue value = table.value(cell->row, cell->column);
        // A formula of a linked workbook.
        const KxString* text = value.get<KxString>();
        if (text && withoutCodes(*text) == kNoResult) return std::nullopt;
        // A property of a drawing or a sheet is a text, even where it tells how many there are.
        const bool isText = field && cell->dataType == KxValue::kGeneral && text;
        values.push_back(isText ? shownAsNumber(table.textString(cell->row, cell->column)) : value);
      } else if (const auto found = known_.find(sole->objectId()); found == known_.end()) {
        wanted_.push_back(sole->objectId());
      } else if (found->second) {
        values.push_back(presentValueOf(*sole));
      } else {
        return std::nullopt;
      }
    }
    return values;
  }

  // Whether the formulas inside a field have results. It wants those that it doesn't know.
  bool haveResultsWithin(const KxDbField& field) {
    bool haveResults = true;
    KxArray<KxDbObjectId> within = field.childIds();
    for (int i = 0; i < within.length(); ++i) {
      const auto* child = liveObject<KxDbField>(within[i]);
      if (!child) continue;
      if (!(child->evaluatorId() == kFormulaEvaluator)) {
        for (const KxDbObjectId& id : child->childIds()) within.append(id);
        continue;
      }
      const auto found = known_.find(within[i]);
      if (found == known_.end()) wanted_.push_back(within[i]);
      haveResults = haveResults && found != known_.end() && found->second;
    }
    return haveResults;
  }

  // A formula that is wanted again before it is done depends on itself.
  void workOutWanted() {
    std::vector<KxDbObjectId> waiting;
    waiting.swap(wanted_);
    while (!waiting.empty()) {
      const KxDbObjectId id = waiting.back();
      if (known_.contains(id)) {
        waiting.pop_back();
        continue;
      }
      const auto& field = *liveObject<KxDbField>(id);
      started_.insert(id);
      const auto value = haveResultsWithin(field) ? attempt(requestOf(field).request, field) : std::nullopt;
      if (wanted_.empty()) known_[id] = value;
      for (const KxDbObjectId& next : wanted_) {
        if (started_.contains(next))
          known_[next] = std::nullopt;
        else
          waiting.push_back(next);
      }
      wanted_.clear();
    }
  }

  std::map<KxDbObjectId, std::optional<double>>& known_ = knownFormulas();
  const KxDbDatabase* drawing_;
  std::set<KxDbObjectId> started_;
  std::vector<KxDbObjectId> wanted_;  // by the last attempt
};

}  // namespace

FieldResult evaluateFormula(std::wstring_view request, const EvaluatedField& asked) {
  const KxDbField& field = asked.field;
  constexpr double kLargestInteger = 1e9;
  auto& known = knownFormulas();
  const auto found = known.find(field.objectId());
  const auto value =
      found == known.end() ? FormulaChain(asked.drawing).valueOf(request, field) : found->second;
  if (asked.drawing && field.database() == asked.drawing) known[field.objectId()] = value;
  if (!value) return {Kstx::eInvalidInput, field.objectId().isNull() ? KxValue() : KxValue(kNoResult)};
  if (*value == std::round(*value) && std::abs(*value) < kLargestInteger) return static_cast<int>(*value);
  return *value;
}

KxValue presentValueOf(const KxDbField& field) {
  const auto found = knownFormulas().find(field.objectId());
  if (found == knownFormulas().end()) return field.value();
  if (!found->second) return {};
  KxValue value(*found->second);
  value.setFormat(field.getFormat());
  return value;
}

void forgetFormulas(const KxDbObject& changed) {
  auto& known = knownFormulas();
  if (!known.empty() && (changed.isKindOf(KxDbField::desc()) || changed.isKindOf(KxDbTable::desc())))
    known.clear();
}

FormulasKept::FormulasKept() : known_(std::exchange(knownFormulas(), {})) {}
FormulasKept::~FormulasKept() { knownFormulas() = std::move(known_); }

const KxDbField* soleFieldOf(const KxDbField& cellField) {
  const WholeLook look(cellField.getFieldCode());
  const FieldPlaceholder place = leadingPlaceholder(look.inside);
  const KxArray<KxDbObjectId> children = cellField.childIds();
  if (place.length == 0 || place.length != look.inside.size() || place.child >= children.length())
    return nullptr;
  return liveObject<KxDbField>(children[place.child]);
}

bool isNothingButField(const KxDbField& cellField) {
  const KxString code = cellField.getFieldCode();
  return leadingPlaceholder(code.view()).length == code.view().size() && soleFieldOf(cellField);
}
