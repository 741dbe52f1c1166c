/*
 * Declares the scheme that is read from the profile, with 0 as the number of the dark one.
 */
#pragma once

#include "kxcore/color_scheme.h"

// The profile keeps the scheme.
class ColorScheme : public CVrColorScheme {
 public:
  int darkScheme() const override { return 0; }
  int currentScheme() const override;
  void setCurrentScheme(int scheme) override;
  void notify(int notice) override;
};
