#include "access/display_scale.h"

#include "afx/display.h"

bool isDisplayScaled() {
  const CDisplayData& display = AfxGetDisplayData();
  return display.imageScaling && display.scaleFactor > 1.0;
}

int scaleForDpi(int length) {
  return isDisplayScaled() ? static_cast<int>(length * AfxGetDisplayData().scaleFactor + 0.5) : length;
}
