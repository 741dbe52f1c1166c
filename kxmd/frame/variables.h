#pragma once

#include <optional>

// A system variable that holds a whole number; none when it can't be read.
std::optional<int> integerVariable(const wchar_t* name);
bool setIntegerVariable(const wchar_t* name, int value);
