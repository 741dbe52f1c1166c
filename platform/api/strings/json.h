#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace text {

// A part of a JSON text with all that is in it.
struct Json {
  enum Kind { Null, Boolean, Number, Text, Array, Object } kind = Null;
  double number = 0;  // 1 for true
  std::wstring text = {};
  std::vector<Json> elements = {};
  std::map<std::wstring, Json, std::less<>> members = {};

  // None when there is no such member.
  const Json* find(std::wstring_view name) const;
};

// None for anything but a whole JSON text.
std::optional<Json> parseJson(std::wstring_view text);
// As it stands between the quotation marks of a JSON text.
std::wstring escapeJson(std::wstring_view text);

}  // namespace text
