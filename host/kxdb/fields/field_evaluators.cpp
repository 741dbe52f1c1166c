/*
 * Works out a field by handing the request in its code to the evaluator that byName holds under
 * its name. evaluate picks the drawing and goes through that drawing's FieldResults, whose workOut
 * brings up to date what the field reads and comes back to attempt; without a drawing, attempt is
 * called at once. requestOf puts the values of nested fields into the request beforehand.
 * noteReading tells FieldResults where a value came from, unless the evaluator is one for formulas
 * or object properties, so that the field can become due again.
 */
#include "host/kxdb/fields/field_evaluators.h"

#include <algorithm>
#include <set>

#include "host/host.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/fields/diesel_fields.h"
#include "host/kxdb/fields/field_code.h"
#include "host/kxdb/fields/formula_fields.h"
#include "host/kxdb/fields/living_fields.h"
#include "host/kxdb/fields/object_fields.h"
#include "host/kxdb/fields/placeholders.h"
#include "host/kxdb/fields/text_field.h"
#include "host/kxdb/fields/variable_fields.h"
#include "host/kxdb/number_signs.h"
#include "host/kxdb/value_format.h"
#include "kxdb/database.h"
#include "kxdb/field.h"
#include "kxdb/services.h"

namespace {

std::wstring asText(const KxDbField& field) {
  return std::wstring(field.getFieldCode(KxDbField::kEvaluatedText).view());
}

// A formula takes the number that is shown, but all its digits.
std::wstring asOperand(const KxDbField& field) {
  constexpr const wchar_t* kNoNumber = L"#";
  const auto number = shownNumber(field.value());
  // Seventeen digits bring back the same double, and the brackets keep a negative number one
  // operand: 5-%<...>% with -2 becomes 5-(-2).
  return number ? text::format(L"(%.17g)", *number) : kNoNumber;
}

// A field that another one names while both are edited; none when that leads back to the first.
const KxDbField* fieldInEdit(const KxDbField& field, std::uint64_t address) {
  // Only a field without an id of its own counts as being edited.
  if (!field.objectId().isNull()) return nullptr;
  std::set<std::uint64_t> seen;
  std::vector<std::uint64_t> waiting{address};
  while (!waiting.empty()) {
    const std::uint64_t next = waiting.back();
    waiting.pop_back();
    // Each address is followed once, so fields that name each other without naming the first one
    // still come to an end.
    const KxDbField* found = seen.insert(next).second ? livingField(next) : nullptr;
    if (!found) continue;
    if (found == &field) return nullptr;
    const KxString code = found->getFieldCode();
    for (std::size_t at = code.view().find(L"%<"); at != std::wstring_view::npos;
         at = code.view().find(L"%<", at + 1))
      if (std::uint64_t named = 0; placeholderLength(code.view().substr(at), L"_FldPtr", named) > 0)
        waiting.push_back(named);
  }
  return livingField(address);
}

// The request with the values of the fields inside it, whose own texts count as they are. None when these are
// too much.
std::optional<std::wstring> withNestedFields(const KxDbField& field, std::wstring_view request,
                                             std::wstring (*spelling)(const KxDbField&)) {
  const KxArray<KxDbObjectId> children = field.childIds();
  std::wstring result;
  std::size_t inserted = 0;
  while (!request.empty()) {
    const FieldPlaceholder place = leadingPlaceholder(request);
    const bool isChild = place.length > 0 && place.child < children.length();
    const auto* child = isChild ? liveObject<KxDbField>(children[place.child]) : nullptr;
    std::uint64_t address = 0;
    // A child that is gone, or an index past the children, falls through to the form with an
    // address. What fits neither form is copied sign by sign.
    std::size_t length = child ? place.length : placeholderLength(request, L"_FldPtr", address);
    if (length == 0) {
      result += request[0];
      // A placeholder whose address leads to no usable field is skipped below and leaves nothing
      // in the result.
      length = 1;
    } else if (const KxDbField* nested = child ? child : fieldInEdit(field, address)) {
      const std::wstring value = spelling(*nested);
      inserted += value.size();
      // Only inserted values count towards the limit, not the request's own signs.
      if (inserted > kMostFieldValues) return std::nullopt;
      result += value;
    }
    request.remove_prefix(length);
  }
  return result;
}

// An area is one whatever the field says of its units. A format says itself which sign is before decimals.
KxString formatOf(const KxValue& value, const KxDbField& field) {
  const KxString own = field.getFormat();
  const bool isWhole = own.find(L"%qf") >= 0 || (!own.isEmpty() && value.getFormat() == kDecimalCommas);
  // Otherwise the value's format goes first and the field's is added to it: %lu2 and %pr3 give
  // %lu2%pr3.
  return isWhole ? own : value.getFormat() + own.view();
}

}  // namespace

FieldResult lastResult(const KxDbField& field, Kstx::ErrorStatus status, const KxValue& instead) {
  return {status, field.value().isEmpty() ? instead : field.value()};
}

FieldEvaluators::FieldEvaluators()
    : byName{{L"AcVar", evaluateVariable},
             {kFormulaEvaluator, evaluateFormula},
             {L"AcObjProp", evaluateObjectProperty},
             {L"AcDiesel", evaluateDiesel}} {}

FieldRequest requestOf(const KxDbField& field) {
  const KxString whole = field.getFieldCode();
  // The parts of code are views of whole, which therefore needs a name and has to live until the
  // request is copied.
  const FieldCode code(whole.view());
  const auto request =
      withNestedFields(field, code.request, code.evaluator == kFormulaEvaluator ? asOperand : asText);
  // An empty request has no evaluator, so attempt answers too many nested values with
  // eInvalidInput.
  return request ? FieldRequest{std::wstring(code.evaluator), *request} : FieldRequest();
}

FieldResult FieldEvaluators::evaluate(const KxDbField& field, KxDbDatabase* drawing) const {
  // A scratch field's own database doesn't count: it speaks of the given drawing, or else of the
  // working one.
  KxDbDatabase* own = isScratch(field.objectId()) ? nullptr : field.database();
  if (!own) own = drawing ? drawing : kxdbHostApplicationServices()->workingDatabase();
  return own ? own->state().results.workOut(field, *own) : attempt(field, nullptr);
}

namespace {

// Somebody else's evaluators may read anything, and what clocks say changes all the time.
void noteReading(const FieldRequest& asked, const FieldEvaluator& evaluate, const KxValue& value,
                 KxDbDatabase& drawing) {
  constexpr const wchar_t* kClocks[] = {L"Date", L"CDATE", L"MILLISECS", L"TDINDWG", L"TDUSRTIMER"};
  FieldResults& results = drawing.state().results;
  if (asked.evaluator == kFormulaEvaluator || asked.evaluator == L"AcObjProp") return;
  const bool isNamed = asked.evaluator == L"AcVar" || asked.evaluator == L"AcDiesel";
  const auto isClock = [&](const wchar_t* name) {
    return text::equalNoCase(text::trim(asked.request), name);
  };
  if (!isNamed || std::any_of(std::begin(kClocks), std::end(kClocks), isClock)) return results.readUntold();
  if (asked.request.starts_with(L"\\href")) return;
  // Fields that ask the same share one entry under a name such as AcVar Title. The function
  // outlives this call, so it holds copies of the request and the evaluator, and asks with an
  // empty field because the first asker may be gone by then.
  results.readValue(asked.evaluator + L" " + asked.request, value,
                    [request = asked.request, evaluate, &drawing] {
                      return evaluate(request, {KxDbField(), &drawing}).value;
                    });
}

}  // namespace

FieldResult FieldEvaluators::attempt(const KxDbField& field, KxDbDatabase* drawing) const {
  const FieldRequest asked = requestOf(field);
  if (asked.evaluator.empty()) return Kstx::eInvalidInput;
  const auto found = byName.find(asked.evaluator);
  if (found == byName.end()) return Kstx::eKeyNotFound;
  FieldResult result = found->second(asked.request, {field, drawing});
  // Noted before the checks below, so that a field that fails now is still looked at again when
  // its source changes.
  if (drawing) noteReading(asked, found->second, result.value, *drawing);
  const KxString* text = result.value.get<KxString>();
  if (text && text->view().size() > kLongestFieldValue) return Kstx::eOutOfRange;
  if (result.status == Kstx::eOk) result.value.setFormat(formatOf(result.value, field));
  return result;
}
