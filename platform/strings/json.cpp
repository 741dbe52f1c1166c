/*
 * Parses JSON with the C++ REST SDK into a tree of plain values, and escapes texts for writing
 * JSON. The library works in UTF-8, so texts are converted on the way in and out.
 */
#include "strings/json.h"

#include <cpprest/json.h>

#include "strings/characters.h"
#include "strings/format.h"

namespace {

// Calls itself for elements and members, so it goes as deep as the input is nested. Null ends in
// the default case as an empty value.
text::Json convert(const web::json::value& value) {
  using text::Json;
  switch (value.type()) {
    case web::json::value::Boolean:
      return {.kind = Json::Boolean, .number = value.as_bool() ? 1.0 : 0.0};
    case web::json::value::Number:
      return {.kind = Json::Number, .number = value.as_double()};
    case web::json::value::String:
      return {.kind = Json::Text, .text = text::fromUtf8(value.as_string())};
    case web::json::value::Array: {
      Json array{.kind = Json::Array};
      for (const auto& element : value.as_array()) array.elements.push_back(convert(element));
      return array;
    }
    case web::json::value::Object: {
      Json object{.kind = Json::Object};
      for (const auto& [name, member] : value.as_object())
        object.members.emplace(text::fromUtf8(name), convert(member));
      return object;
    }
    default:
      return {};
  }
}

}  // namespace

// The pointer leads into this value and lasts no longer than the member. Since convert fills
// members for objects alone, other parsed values give null.
const text::Json* text::Json::find(std::wstring_view name) const {
  const auto found = members.find(name);
  return found == members.end() ? nullptr : &found->second;
}

// Besides its own errors, the library raises those of the texts that it converts.
std::optional<text::Json> text::parseJson(std::wstring_view text) {
  try {
    return convert(web::json::value::parse(toUtf8(text)));
  } catch (const std::exception&) {
    return std::nullopt;
  }
}

std::wstring text::escapeJson(std::wstring_view text) {
  std::wstring escaped;
  for (const wchar_t c : text) {
    if (c == L'"' || c == L'\\') escaped += L'\\';
    escaped += c >= 0 && c < L' ' ? format(L"\\u%04x", static_cast<int>(c)) : std::wstring(1, c);
  }
  return escaped;
}
