#pragma once

#include <algorithm>
#include <initializer_list>

#include "strings/characters.h"

namespace text {

// Whether a name is one of some, in any case.
template <typename Names>
bool isOneOf(std::wstring_view name, const Names& names) {
  return std::any_of(std::begin(names), std::end(names),
                     [&](const auto& known) { return equalNoCase(name, std::wstring_view(known)); });
}
inline bool isOneOf(std::wstring_view name, std::initializer_list<const wchar_t*> names) {
  return isOneOf<std::initializer_list<const wchar_t*>>(name, names);
}

}  // namespace text
