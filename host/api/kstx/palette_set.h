#pragma once

#include "afx/wnd.h"

// A window that holds the host's palettes.
class CKdUiPaletteSet : public CWnd {
 public:
  ~CKdUiPaletteSet() override;
};

// Those of all palettes but the ribbon.
void EnablePeleteSetMenuExcludeRibbon(BOOL enable);
// Whether the user sees the ribbon.
BOOL RibbonPeleteSetIsVisible();
