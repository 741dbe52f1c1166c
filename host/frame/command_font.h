#pragma once

#include "win/gdi.h"

// The profile keeps the font of the command line.
class CommandFont {
 public:
  LOGFONTW read() const;
  void write(const LOGFONTW& font) const;
};
