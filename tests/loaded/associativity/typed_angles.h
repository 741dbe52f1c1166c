#pragma once

#include <cmath>
#include <numbers>
#include <string>

#include "strings/format.h"

// How somebody types angles who has set AUNITS, ANGBASE and ANGDIR.
struct TypedAngles {
  short units = 0;
  double base = 0;
  bool isClockwise = false;

  std::wstring turn(double angle) const {
    constexpr double kFullCircles[] = {360, 360, 400, 2 * std::numbers::pi, 360};
    const double turns = (isClockwise ? -angle : angle) / (2 * std::numbers::pi);
    return text::format(L"%.17g", turns * kFullCircles[units]);
  }
  std::wstring direction(double angle) const { return turn(angle - base); }

  // Names its axes, whatever the others are counted from.
  static std::wstring bearing(double angle) {
    const double north = std::sin(angle), east = std::cos(angle);
    return text::format(L"%s%.17gd%s", north < 0 ? L"S" : L"N",
                        std::atan2(std::abs(east), std::abs(north)) * 180 / std::numbers::pi,
                        east < 0 ? L"W" : L"E");
  }
};
