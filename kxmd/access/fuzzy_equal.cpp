#include "access/fuzzy_equal.h"

#include <algorithm>
#include <cmath>

bool fuzzyEqual(double a, double b, double tol) {
  constexpr double kRelativeBelow = 1e-7;
  const double difference = std::abs(a - b);
  if (difference <= tol) return true;
  if (!(tol < kRelativeBelow)) return false;
  return difference / std::max(std::abs(a), std::abs(b)) <= tol;
}
