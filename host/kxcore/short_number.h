#pragma once

#include <string>

// A length or a coordinate for a line that is only glanced at: to some hundredths, however large it is.
std::wstring shortNumber(double value);
