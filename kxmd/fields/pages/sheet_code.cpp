/*
 * Takes the request for a sheet set property apart and puts it together again. sheetRequestIn
 * separates the path from the format and link switches, sheetPathIn splits that path into its
 * parts, and sheetPathText writes them back as a chain of steps.
 */
#include "fields/pages/sheet_code.h"

#include <algorithm>

#include "fields/field_code.h"

namespace {

constexpr std::wstring_view kEnd = L"\")";

// What stands in the quotes of a step such as Component("a1").
std::optional<KxString> argumentOf(const KxString& path, const wchar_t* step) {
  const std::wstring start = std::wstring(step) + L"(\"";
  const std::size_t from = path.view().find(start);
  // A missing step carries npos over to the end position, so the one check below covers a missing
  // start and a missing end.
  const std::size_t to = from == path.view().npos ? from : path.view().find(kEnd, from + start.size());
  if (to == path.view().npos) return std::nullopt;
  return KxString(text::trim(path.view().substr(from + start.size(), to - from - start.size())));
}

}  // namespace

SheetRequest sheetRequestIn(const KxString& code) {
  const KxString request = requestIn(code);
  const std::size_t link = request.view().find(L" \\href \"");
  // Cuts at whichever switch comes first; with neither, the minimum is npos and the whole request
  // remains.
  const std::size_t end = std::min(request.view().find(L" \\f \""), link);
  return {text::trim(request.view().substr(0, end)), link != std::wstring_view::npos};
}

std::optional<SheetPath> sheetPathIn(const KxString& request) {
  const auto file = argumentOf(request, L"Database"), sheetSet = argumentOf(request, L"SheetSet");
  if (!file || !sheetSet) return std::nullopt;
  // A property of the user's own may have a point in its name.
  const std::size_t property = request.view().rfind(L"\").");
  if (property == request.view().npos) return std::nullopt;
  // The component is optional and left empty if absent. The property starts after the three
  // characters of the last closing quote, bracket and point.
  return SheetPath{*file, argumentOf(request, L"Component").value_or(L""),
                   request.view().substr(property + 3)};
}

KxString sheetPathText(const SheetPath& path, const KxString& sheetSetId) {
  KxString text;
  text.format(L"Database(\"%s\").SheetSet(\"%s\").", path.file, sheetSetId);
  // An empty component id leaves the step out, in keeping with sheetPathIn.
  if (!path.componentId.isEmpty()) text += KxString().format(L"Component(\"%s\").", path.componentId).view();
  return text + path.property.view();
}
