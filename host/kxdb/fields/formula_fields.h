#pragma once

#include "host/kxdb/fields/field_evaluators.h"

class KxDbObject;

constexpr const wchar_t* kFormulaEvaluator = L"AcExpr";
constexpr const wchar_t* kNoResult = L"####";

// A formula over cells of tables. In a drawing, one without a result shows ####.
FieldResult evaluateFormula(std::wstring_view request, const EvaluatedField& asked);

// What a field says. The result of a formula may be known before it is written there.
KxValue presentValueOf(const KxDbField& field);

// To be called with every change of an object: formulas may have other results then.
void forgetFormulas(const KxDbObject& changed);

// For changes from which no formula follows.
class FormulasKept {
 public:
  FormulasKept();
  ~FormulasKept();
  FormulasKept(const FormulasKept&) = delete;
  FormulasKept& operator=(const FormulasKept&) = delete;

 private:
  std::map<KxDbObjectId, std::optional<double>> known_;
};

// The only field of a cell that shows nothing else, however the whole looks; null when there is none such.
const KxDbField* soleFieldOf(const KxDbField& cellField);
// Whether there are no format codes around it either.
bool isNothingButField(const KxDbField& cellField);
