#pragma once

#include <optional>

#include "kxbase/string.h"

// What the VPORTS dialog remembers while the module is loaded.
struct VportsDialogSettings {
  int tab = 0;
  int setup = 0;               // above 0 for the 3D one
  KxString spacing = L"0.00";  // between the viewports of a layout
};
extern VportsDialogSettings vportsDialogSettings;

// A distance as the user types them, or else the number that the text begins with. None when it is neither,
// or below 0.
std::optional<double> spacingFromText(const KxString& text);
// The text itself, or that of no spacing where it is none.
KxString validSpacing(const KxString& text);
