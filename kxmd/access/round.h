#pragma once

// To the nearest whole number, halves away from zero. Throws KxError for what 32 bits can't hold.
int roundToInt(double value);
