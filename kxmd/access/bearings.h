#pragma once

// Whether the last prompt was answered with a direction such as N 45d E. It names its axis itself, while
// kxedGetAngle counts from ANGBASE.
bool isBearingTyped();
