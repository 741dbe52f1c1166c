#pragma once

// A length in pixels on a display that is scaled up.
int scaleForDpi(int length);
bool isDisplayScaled();
