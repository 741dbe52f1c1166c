#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/spreadsheets/chinese_numbers.h"

// A number format's code, cut into what stands for something and what stands for itself.

struct FormatPiece {
  enum Kind {
    Code,     // the same letters or digits that follow each other, in lower case
    Literal,  // shows as it is
    Elapsed,  // hours, minutes or seconds beyond a day
    HalfDay,  // the words for morning and afternoon, with a bar between them
    Exponent,
    General,  // the number as it is without a format
    Text
  } kind;
  std::wstring text;
};

// Formats have up to four: for numbers above 0, below 0, for 0 and for texts.
struct FormatSection {
  struct Condition {
    std::wstring comparison;
    double number;

    bool holds(double value) const;
  };

  bool has(FormatPiece::Kind kind) const;
  // Whether the number counts days.
  bool isDate() const;

  std::vector<FormatPiece> pieces = {};
  std::optional<Condition> condition = {};
  std::string language = {};  // none for that of the program
  Numerals numerals = Numerals::Usual;
};

// At least one.
std::vector<FormatSection> sectionsOf(std::wstring_view format);
