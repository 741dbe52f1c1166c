/*
 * Moves the object numbers in a field's code into a list and back. The order from left to right is
 * all that ties a number to its place, so neither the list nor the placeholders may be reordered
 * between the two calls.
 */
#include "host/kxdb/fields/field_references.h"

#include "host/kxdb/fields/placeholders.h"

namespace {

// Writes what the function answers for each number in the place of that.
template <typename Replace>
KxString replaceNumbers(std::wstring_view code, Replace replace) {
  std::wstring result;
  while (!code.empty()) {
    std::uint64_t number = 0;
    const std::size_t length = placeholderLength(code, L"_ObjId", number);
    if (length > 0)
      result += L"%<\\_ObjId " + std::to_wstring(replace(number)) + L">%";
    else
      result += code[0];
    code.remove_prefix(length > 0 ? length : 1);
  }
  return result;
}

}  // namespace

KxString takeReferences(const KxString& code, KxArray<KxDbFieldReference>& references) {
  references.removeAll();
  return replaceNumbers(code.view(), [&](std::uint64_t number) {
    // Numbers 42 and 7 in the code become two zeros, and the list holds 42, then 7.
    references.append({KxDbObjectId(number)});
    return 0;
  });
}

KxString withReferences(const KxString& code, const KxArray<KxDbFieldReference>& references) {
  if (references.isEmpty()) return code;
  int next = 0;
  return replaceNumbers(code.view(), [&](std::uint64_t) -> std::uint64_t {
    // Placeholders beyond the end of the list get 0.
    return next < references.length() ? references[next++].id.number() : 0;
  });
}
