#include "host/kxdb/field_references.h"

#include <cwchar>

namespace {

constexpr std::wstring_view kStart = L"%<\\_ObjId ", kEnd = L">%";

// Writes what the function answers for each number in the place of that.
template <typename Replace>
KxString replaceNumbers(std::wstring_view code, Replace replace) {
  std::wstring result;
  for (;;) {
    const std::size_t start = std::min(code.find(kStart), code.size());
    result += code.substr(0, start);
    code.remove_prefix(start);
    if (code.empty()) return result;
    const std::size_t end = std::min(code.find_first_not_of(L"0123456789", kStart.size()), code.size());
    result += kStart;
    if (end > kStart.size() && code.substr(end).starts_with(kEnd))
      result += text::format(L"%llu", replace(std::wstring(code.substr(kStart.size(), end - kStart.size()))));
    else
      result += code.substr(kStart.size(), end - kStart.size());
    code.remove_prefix(end);
  }
}

}  // namespace

KxString takeReferences(const KxString& code, KxArray<KxDbFieldReference>& references) {
  references.removeAll();
  return replaceNumbers(code.view(), [&](const std::wstring& digits) {
    references.append({KxDbObjectId(std::wcstoull(digits.c_str(), nullptr, 10))});
    return 0ULL;
  });
}

KxString withReferences(const KxString& code, const KxArray<KxDbFieldReference>& references) {
  if (references.isEmpty()) return code;
  int next = 0;
  return replaceNumbers(code.view(), [&](const std::wstring&) -> unsigned long long {
    return next < references.length() ? references[next++].id.number() : 0;
  });
}
