#pragma once

// How the class library scales images and lengths for the display.
struct CDisplayData {
  bool imageScaling = false;
  double scaleFactor = 1;
};

// Read from the display on first use.
const CDisplayData& AfxGetDisplayData();
