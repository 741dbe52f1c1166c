#include "access/numeric.h"

#include <algorithm>
#include <cmath>

#include "afx/display.h"

int scaleForDpi(int length) {
  const CDisplayData& display = AfxGetDisplayData();
  if (!display.imageScaling || !(display.scaleFactor > 1.0)) return length;
  return static_cast<int>(length * display.scaleFactor + 0.5);
}

bool fuzzyEqual(double a, double b, double tol) {
  constexpr double kRelativeBelow = 1e-7;
  const double difference = std::abs(a - b);
  if (difference <= tol) return true;
  if (!(tol < kRelativeBelow)) return false;
  return difference / std::max(std::abs(a), std::abs(b)) <= tol;
}
