#pragma once

#include "host/kxdb/field_evaluators.h"

class KxDbTable;

constexpr const wchar_t* kFormulaEvaluator = L"AcExpr";

// A formula over cells of tables. In a drawing, one without a result shows ####.
FieldResult evaluateFormula(std::wstring_view request, const EvaluatedField& asked);

// Remembers the results of formulas for as long as it lives, while nothing that they depend on changes.
class FormulaMemory {
 public:
  FormulaMemory();
  ~FormulaMemory();
  FormulaMemory(const FormulaMemory&) = delete;
  FormulaMemory& operator=(const FormulaMemory&) = delete;

 private:
  std::map<KxDbObjectId, std::optional<double>> known_, *const outer_;
};

// The only field of a cell that shows nothing else; null when there is none such.
const KxDbField* soleFieldOf(const KxDbField& cellField);
