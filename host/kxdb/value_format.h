#pragma once

#include <optional>
#include <string>
#include <string_view>

class KxValue;

// The unit type of an angle that may be a full circle, such as how far an arc turns.
constexpr int kTurnUnit = 6;
// Of a direction, which is counted as the user counts it.
constexpr int kDirectionUnit = 10;

// The number that a value shows in its own format, with all its digits; none for one that isn't a number.
std::optional<double> shownNumber(const KxValue& value);

// A format of fields and cells, taken apart: codes such as %lu2 and %ps[about ,m], a C-style directive, and
// text around the place of the value.
struct ValueFormat {
  explicit ValueFormat(std::wstring_view format);

  // A quantity may leave out zeros too.
  bool hidesZeros(int which) const { return (zeros | quantity.value_or(0) >> 8) & which; }

  std::wstring before;
  std::wstring after;
  std::wstring directive;  // such as %.2f
  bool hasPlace = false;

  // The number behind the code, 0 when there is none.
  std::optional<int> lengthUnits;    // lu
  std::optional<int> precision;      // pr
  std::optional<int> angleUnits;     // au
  std::optional<int> textCase;       // tc
  std::optional<int> pointParts;     // pt
  std::optional<int> booleanStyle;   // bl
  std::optional<int> byteUnits;      // by
  std::optional<int> lineweight;     // lw
  std::optional<int> fileNameParts;  // fn
  std::optional<int> conversion;     // ct
  std::optional<int> quantity;       // qf
  std::optional<int> scaleName;      // sn
  std::optional<int> enumeration;    // en
  int zeros = 0;                     // zs
  int pointSeparator = L',';         // ls
  int decimalSeparator = L'.';       // ds
  int thousandsSeparator = 0;        // th
  double factor = 1;                 // of ct
  std::size_t conversionPlace = 0;   // where ct stands with its factor
  std::size_t conversionLength = 0;
  std::wstring prefix;  // of ps
  std::wstring suffix;
};

// The same format for numbers that are shown a factor times as large.
std::wstring enlarged(std::wstring_view format, double factor);
