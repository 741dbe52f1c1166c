#pragma once

#include "view/vports/configurations.h"
#include "view/vports/tile.h"

// How the display of model space is divided, or only the current viewport.
struct VportsDivision {
  int viewportCount = 0;  // 1 to 4 new ones; with 0 those that the tiles name get other views
  int arrangement = 0;
  bool onlyCurrentViewport = false;
};

// Whether there are new viewports. When there is no room for them, or the drawing can't take them, nothing
// has changed.
bool applyConfiguration(VportsConfigurationSet& set, const VportsDivision& division, bool is3D,
                        const VportsTiles& tiles);
void printTooSmallToDivide();

void refreshCurrentView(bool regenerate);
