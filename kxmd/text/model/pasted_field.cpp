/*
 * Builds a new field from the code of a copied one. Object numbers in the code are looked up among
 * the drawing's objects first; those without a match are cut out, and the first match is attached
 * to the field as data before it is evaluated.
 */
#include "text/model/pasted_field.h"

#include <cwchar>

#include "access/working_drawing.h"
#include "kxdb/object_list.h"

namespace {

// A code names an object as in "ObjId 123>". Answers the first that it names.
KxDbObjectId keepKnownNumbers(std::wstring& code, CopiedObjects& objects) {
  constexpr std::wstring_view kObjectNumber = L"ObjId";
  KxDbObjectId first;
  for (std::size_t at = code.find(kObjectNumber); at != code.npos; at = code.find(kObjectNumber, at)) {
    at += kObjectNumber.size();
    const std::size_t digits = std::min(code.find_first_not_of(L' ', at), code.size());
    // An unknown number leaves "ObjId >" of "ObjId 123>". The search goes on from behind the
    // keyword, a place that cutting digits doesn't shift.
    const std::size_t end = std::min(code.find_first_not_of(L"0123456789", digits), code.size());
    const KxDbObjectId named = objects.withNumber(std::wcstoull(code.c_str() + digits, nullptr, 10));
    if (named.isNull()) code.erase(digits, end - digits);
    // Unknown numbers don't count: if 5 is unknown and 9 known, the answer is 9.
    if (first.isNull()) first = named;
  }
  return first;
}

}  // namespace

KxDbObjectId CopiedObjects::withNumber(std::uint64_t number) {
  if (!isFromThisProcess_) return {};
  // The map is filled once, so objects added to the drawing later are not found.
  if (!all_) {
    all_.emplace();
    for (const KxDbObjectId& id : kxdbObjectsOf(*workingDrawing())) all_->emplace(id.number(), id);
  }
  const auto found = all_->find(number);
  return found == all_->end() ? KxDbObjectId() : found->second;
}

KxDbObjectPointer<KxDbField> makePastedField(const KxString& code, CopiedObjects& objects) {
  constexpr int kOnDemand = 32;
  constexpr int kAlways = 63;
  KxDbObjectPointer<KxDbField> field(new KxDbField);
  const bool isDate = code.view().find(L"\\AcVar Date ") != std::wstring_view::npos;
  field->setEvaluationOption(isDate ? kOnDemand : kAlways);
  std::wstring known(code.view());
  const KxDbObjectId object = keepKnownNumbers(known, objects);
  if (!object.isNull()) field->setData(L"ObjectPropertyId", KxDbSoftPointerId(object));
  field->setFieldCode(known, KxDbField::kFieldCode);
  // Evaluation comes last, as it needs the code and the object set above.
  field->evaluate(kOnDemand, workingDrawing());
  return field;
}
