#pragma once

#include <optional>

#include "kxbase/string.h"

// The value of a system variable as it can be typed; none for one that can't be read.
std::optional<KxString> formatSysvarValue(const KxString& name);

// A line of the command line with it.
enum class SysvarLine { Plain, One, OfMany, InBlockEditor };
void printSysvarLine(const KxString& name, SysvarLine line);
