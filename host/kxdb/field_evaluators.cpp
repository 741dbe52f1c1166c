#include "host/kxdb/field_evaluators.h"

#include "host/host.h"
#include "kxcore/units.h"

namespace {

std::wstring shown(short value) { return text::format(L"%d", value); }
std::wstring shown(const std::wstring& value) { return value; }
std::wstring shown(double value) {
  KxString text;
  kxdbRToS3(value, -1, -1, text);
  return std::wstring(text.view());
}
std::wstring shown(const KxGePoint3d& value) {
  return shown(value.x) + L"," + shown(value.y) + L"," + shown(value.z);
}

std::wstring variable(std::wstring_view request, const KxDbField&) {
  const auto value = Host::current().variables.get(request.substr(0, request.find(L' ')));
  return value ? std::visit([](const auto& held) { return shown(held); }, *value) : std::wstring();
}

}  // namespace

FieldEvaluators::FieldEvaluators() : byName{{L"AcVar", variable}} {}

std::wstring FieldEvaluators::evaluate(std::wstring_view code, const KxDbField& field) const {
  const std::size_t blank = code.find(L' ');
  if (!code.starts_with(L'\\') || blank == code.npos) return {};
  const std::wstring_view name = code.substr(1, blank - 1);
  const auto found = byName.find(name.substr(0, name.find(L'.')));  // a version may follow the name
  return found == byName.end() ? std::wstring() : found->second(code.substr(blank + 1), field);
}
