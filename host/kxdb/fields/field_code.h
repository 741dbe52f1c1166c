#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "kxdb/value.h"

// A field's code taken apart, as in \AcVar.16.2 Title \f "%tc1" \href "a#b". The parts are views of it.
struct FieldCode {
  explicit FieldCode(std::wstring_view code);

  // As it is written between its quotes.
  std::wstring_view format() const;

  std::wstring_view evaluator;  // without its version; empty when the code names none
  std::wstring_view request;    // what that is asked for
  std::wstring_view clause;     // the format with what leads to it; empty when there is none
  std::size_t clausePlace = 0;  // where it stands, or would stand
};

// What a code says by itself of the data that a field may have: the variable, the object's property, the
// component of a sheet set and its property.
std::optional<KxValue> dataInCode(std::wstring_view code, const KxString& name);
