#pragma once

#include "win/gdi.h"

// The colours that drawings are shown with, for each kind of display.
class CVrEnvironmentColors {
 public:
  virtual ~CVrEnvironmentColors();
  virtual int currentContext() const = 0;
  virtual COLORREF backgroundColor(int context) const = 0;
  // Of what is drawn over the drawing: 2 the cursor, 7 the marker of an object snap.
  virtual COLORREF elementColor(int context, int element) const = 0;
};

// Of a colour index, 0 to 255.
COLORREF kxedGetRGB(int index);
