#pragma once

#include <cstdint>
#include <span>

// The entries of lists of units and of precisions, with the tokens that they stand for.

struct PrecisionChoice {
  const wchar_t* text;
  int code;  // of %pr
};

struct PrecisionChoices {
  std::uint32_t firstMessage = 0;  // the others follow
  std::span<const PrecisionChoice> choices;
};

struct UnitChoice {
  std::uint32_t message;
  const wchar_t* text;
  const wchar_t* token;
  PrecisionChoices precisions;  // none where the precision is no question
};

extern const std::span<const UnitChoice> kLengthUnits;
extern const std::span<const UnitChoice> kAreaUnits;
extern const std::span<const UnitChoice> kAngleUnits;
