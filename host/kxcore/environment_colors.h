/*
 * Gives out the host's drawing colors from public fields, which other code can change. The context
 * makes no difference to them.
 */
#pragma once

#include <map>

#include "kxcore/environment_colors.h"

class EnvironmentColors : public CVrEnvironmentColors {
 public:
  int currentContext() const override { return 0; }
  COLORREF backgroundColor(int) const override { return background; }

  COLORREF elementColor(int, int element) const override {
    const auto found = elements.find(element);
    /* An element without an entry is white; at first only 7 has one. */
    return found == elements.end() ? RGB(255, 255, 255) : found->second;
  }

  std::map<int, COLORREF> elements{{7, RGB(0, 255, 0)}};
  COLORREF background = RGB(33, 40, 48);
};
