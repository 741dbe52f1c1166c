#include "host/kxdb/field_evaluators.h"

#include "host/host.h"
#include "host/kxdb/formula_fields.h"
#include "host/kxdb/text_field.h"
#include "kxdb/field.h"

namespace {

FieldResult variable(std::wstring_view request, const KxDbField&) {
  const auto value = Host::current().variables.get(request.substr(0, request.find(L' ')));
  if (!value) return Kstx::eKeyNotFound;
  return std::visit([](const auto& held) { return FieldResult(held); }, *value);
}

}  // namespace

FieldEvaluators::FieldEvaluators() : byName{{L"AcVar", variable}, {kFormulaEvaluator, evaluateFormula}} {}

FieldRequest requestOf(const KxDbField& field) {
  const KxString whole = withFieldValues(field);
  const std::size_t clause = formatClauseOf(field.getFieldCode().view()).size();
  const std::wstring_view code = whole.view().substr(0, whole.view().size() - clause);
  const std::size_t blank = code.find(L' ');
  if (!code.starts_with(L'\\') || blank == code.npos) return {};
  const std::wstring_view name = code.substr(1, blank - 1);
  return {std::wstring(name.substr(0, name.find(L'.'))),  // a version may follow the name
          std::wstring(code.substr(blank + 1))};
}

FieldResult FieldEvaluators::evaluate(const KxDbField& field) const {
  const FieldRequest asked = requestOf(field);
  if (asked.evaluator.empty()) return Kstx::eInvalidInput;
  const auto found = byName.find(asked.evaluator);
  if (found == byName.end()) return Kstx::eKeyNotFound;
  FieldResult result = found->second(asked.request, field);
  result.value.setFormat(field.getFormat());
  return result;
}
