/*
 * Rounds a value to whole steps by its decimal digits, not its binary ones.
 */
#include "host/kxcore/rounding.h"

#include <cmath>
#include <cstdio>
#include <cstdlib>

double wholeSteps(double value, double stepsInOne) {
  constexpr double kLargest = 1e15;  // beyond, numbers have no further digits
  constexpr double kMissed = 1e-6;
  const double steps = value * stepsInOne;
  // Written with a negation so that NaN, too, returns here unrounded.
  if (!(std::abs(steps) < kLargest)) return steps;
  char read[32];
  // 1.005 * 100 gives 100.49999999999999, which 15 digits turn into 100.5 and the next line into
  // 101.
  std::snprintf(read, sizeof read, "%.15g", std::abs(steps));
  // Rounds the magnitude and then restores the sign, so -2.5 becomes -3.
  return std::copysign(std::floor(std::strtod(read, nullptr) + 0.5 + kMissed), steps);
}
