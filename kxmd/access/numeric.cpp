#include "access/numeric.h"

#include <algorithm>
#include <cmath>

#include "afx/display.h"

bool isDisplayScaled() {
  const CDisplayData& display = AfxGetDisplayData();
  return display.imageScaling && display.scaleFactor > 1.0;
}

int scaleForDpi(int length) {
  return isDisplayScaled() ? static_cast<int>(length * AfxGetDisplayData().scaleFactor + 0.5) : length;
}

bool fuzzyEqual(double a, double b, double tol) {
  constexpr double kRelativeBelow = 1e-7;
  const double difference = std::abs(a - b);
  if (difference <= tol) return true;
  if (!(tol < kRelativeBelow)) return false;
  return difference / std::max(std::abs(a), std::abs(b)) <= tol;
}
