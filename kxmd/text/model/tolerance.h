#pragma once

#include "access/fuzzy_equal.h"

// Lengths and factors of the text model are the same within this, absolutely or relatively.
constexpr double kTolerance = 1e-10;

inline bool isSame(double a, double b) { return fuzzyEqual(a, b, kTolerance); }
template <typename Value>
bool isSame(const Value& a, const Value& b) {
  return a == b;
}
inline bool isZero(double value) { return value >= -kTolerance && value <= kTolerance; }
