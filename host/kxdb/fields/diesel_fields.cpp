#include "host/kxdb/fields/diesel_fields.h"

#include <cwchar>

#include "host/kxdb/settings.h"

namespace {

std::optional<KxValue> valueOf(const std::wstring& term, const KxDbDatabase* drawing) {
  wchar_t* end = nullptr;
  const double number = std::wcstod(term.c_str(), &end);
  if (end != term.c_str() && !*end) return number;
  const auto value = settings().get(term, drawing);
  if (!value) return std::nullopt;
  return std::visit([](const auto& held) { return KxValue(held); }, *value);
}

std::optional<std::wstring> sumOf(std::wstring_view terms, const KxDbDatabase* drawing) {
  const bool isSum = terms.find(L'+') != terms.npos;
  double sum = 0;
  while (true) {
    const std::size_t end = std::min(terms.find(L'+'), terms.size());
    auto value = valueOf(std::wstring(text::trim(terms.substr(0, end))), drawing);
    if (!value) return std::nullopt;
    if (!isSum && !value->get<double>()) return std::wstring(value->format().view());
    if (!value->convertTo(KxValue::kReal, KxValue::kNoUnit)) return std::nullopt;
    sum += *value->get<double>();
    if (end == terms.size()) return text::format(L"%.15g", sum);
    terms.remove_prefix(end + 1);
  }
}

}  // namespace

FieldResult evaluateDiesel(std::wstring_view request, const EvaluatedField& asked) {
  constexpr std::size_t kLongestCall = 255;
  std::wstring result;
  while (!request.empty()) {
    const std::size_t end =
        request.starts_with(L"$(") ? request.substr(0, kLongestCall).find(L')') : request.npos;
    const auto value = end == request.npos ? std::nullopt : sumOf(request.substr(2, end - 2), asked.drawing);
    result += value ? *value : std::wstring(1, request[0]);
    request.remove_prefix(value ? end + 1 : 1);
  }
  return result;
}
