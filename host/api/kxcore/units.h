#pragma once

#include "kxbase/string.h"

// Lengths as text. Units: 1 scientific, 2 decimal, 3 feet and decimal inches, 4 feet and fractional inches,
// 5 fractional; -1 for units or precision takes those of the drawing.
int kxdbDisToF(const wchar_t* text, int units, double* value);
int kxdbRToS3(double value, int units, int precision, KxString& result);

// Angles, given in radians, as text. Units: 0 degrees, 1 degrees with minutes and seconds, 2 grads,
// 3 radians, 4 bearings such as N 45d E; -1 as above. The second one counts from the drawing's zero
// direction.
int kxdbAngToS(double angle, int units, int precision, KxString& result);
int kxdbAngToS2(double angle, int units, int precision, KxString& result);
int kxdbAngToF(const wchar_t* text, int units, double* angle);
