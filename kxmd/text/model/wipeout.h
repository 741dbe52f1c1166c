#pragma once

#include "kxdb/color.h"

// The mask behind an edited text, as the user sets it.
struct TextEditorWipeout {
  bool useBackground = false;
  KxCmColor fillColor;
  bool useDrawingBackground = false;
  double scaleFactor = 0;
};
