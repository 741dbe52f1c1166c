#pragma once

#include "kxbase/string.h"

// Lengths as text. Units: 1 scientific, 2 decimal, 3 feet and decimal inches, 4 feet and fractional inches,
// 5 fractional; -1 for units or precision takes those of the drawing.
int kxdbDisToF(const wchar_t* text, int units, double* value);
int kxdbRToS3(double value, int units, int precision, KxString& result);
