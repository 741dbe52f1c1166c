#include "host/view/view_variables.h"

#include "host/host.h"
#include "kxcore/coordinates.h"

namespace {

using Value = Variables::Value;

Value asPoint(const KxGeVector3d& vector) { return KxGePoint3d() + vector; }

const struct {
  const wchar_t* name;
  Value (*get)(DrawingSurface&);
} kTable[] = {
    {L"CVPORT", [](DrawingSurface& s) -> Value { return static_cast<short>(s.viewportNumber()); }},
    {L"VIEWCTR", [](DrawingSurface& s) -> Value { return kxdbWcs2Ucs(s.currentView().target()); }},
    {L"VIEWDIR",
     [](DrawingSurface& s) {
       return asPoint(kxdbWcs2Ucs(s.currentView().position() - s.currentView().target()));
     }},
    {L"VIEWSIZE", [](DrawingSurface& s) -> Value { return s.currentView().fieldHeight(); }},
};

}  // namespace

std::optional<Value> viewVariable(std::wstring_view name) {
  Document* document = Host::current().documents.current();
  if (!document) return std::nullopt;
  for (const auto& row : kTable)
    if (text::equalNoCase(row.name, name)) return row.get(document->view.surface);
  return std::nullopt;
}

std::optional<bool> setViewVariable(std::wstring_view name, const Value& value) {
  if (!viewVariable(name)) return std::nullopt;
  const short* number = std::get_if<short>(&value);
  return text::equalNoCase(name, L"CVPORT") && number &&
         Host::current().documents.current()->view.surface.activateViewport(*number);
}
