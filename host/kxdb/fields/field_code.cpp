/*
 * Takes a field's code apart into evaluator, request and format clause, and reads from these which
 * variable, property or component the code names. The constructor looks for the clause first,
 * since its place bounds the part that is then split at the first blank. dataInCode builds on the
 * parts and answers nothing for a pairing of evaluator and name that it doesn't know. The parts
 * are views, so the text has to outlive them.
 */
#include "host/kxdb/fields/field_code.h"

#include <algorithm>

#include "strings/characters.h"

namespace {

constexpr std::wstring_view kFormat = L" \\f \"", kLink = L" \\href \"";

// What follows the last object that a path names, as in Object(1).Area.
std::wstring_view propertyOf(std::wstring_view path, std::wstring_view endOfObject) {
  const std::size_t end = path.rfind(endOfObject);
  return end == path.npos ? path : path.substr(end + endOfObject.size());
}

std::wstring_view componentOf(std::wstring_view path) {
  if (path.find(L"Component(\"") != path.npos) return L"Component";
  if (path.find(L"SheetSet(\"") != path.npos) return L"SheetSet";
  return path.substr(0, path.find(L'.'));
}

std::wstring_view sheetPropertyOf(std::wstring_view path) {
  const std::wstring_view property = propertyOf(path, L"\").");
  // Shorter means that the marker was found. Otherwise Sheet.Title gives Title, and a path without
  // a dot gives nothing.
  if (property.size() < path.size()) return property;
  const std::size_t dot = path.find(L'.');
  return dot == path.npos ? std::wstring_view() : path.substr(dot + 1);
}

}  // namespace

FieldCode::FieldCode(std::wstring_view code) {
  const std::size_t start = code.rfind(kFormat);
  // The search starts behind the first blank, so a link right after the evaluator's name stays the
  // request, as in \AcVar \href "a".
  const std::size_t link = std::min(code.find(kLink, code.find(L' ') + 1), code.size());
  clausePlace = link;
  if (start < link) {
    const std::wstring_view found = code.substr(start, link - start);
    // It must be longer than kFormat, or the opening quote would pass for the closing one.
    if (found.size() > kFormat.size() && found.ends_with(L'"')) {
      clause = found;
      clausePlace = start;
    }
  }
  if (!code.starts_with(L'\\')) return;
  const std::wstring_view asked = code.substr(0, clausePlace);
  const std::size_t blank = std::min(asked.find(L' '), asked.size());
  // In \AcVar.16.2 Title the dot at 6 comes before the blank at 11, which leaves AcVar.
  evaluator = asked.substr(1, std::min(asked.find(L'.'), blank) - 1);
  request = asked.substr(std::min(blank + 1, asked.size()));
}

std::wstring_view FieldCode::format() const {
  return clause.empty() ? clause : clause.substr(kFormat.size(), clause.size() - kFormat.size() - 1);
}

std::optional<KxValue> dataInCode(std::wstring_view text, const KxString& name) {
  const FieldCode code(text);
  std::wstring_view found;
  if (code.evaluator == L"AcVar" && name == L"Variable")
    found = code.request.starts_with(L"\\href") ? std::wstring_view() : code.request;
  else if (code.evaluator == L"AcObjProp" && name == L"ObjectPropertyName")
    found = propertyOf(code.request, L").");
  else if (code.evaluator == L"AcSm" && name == L"SheetSetCompName")
    found = componentOf(code.request);
  else if (code.evaluator == L"AcSm" && name == L"SheetSetPropertyName")
    found = sheetPropertyOf(code.request);
  found = text::trim(found);
  return found.empty() ? std::nullopt : std::optional(KxValue(KxString(found)));
}
