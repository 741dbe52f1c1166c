#pragma once

#include <string_view>

// Variables of one type can mean different things. Each answers whether a name, in any case, is on its list.
bool isAngleVariable(std::wstring_view name);        // counts from ANGBASE
bool isOrientationVariable(std::wstring_view name);  // counts from the x axis
bool isSwitchVariable(std::wstring_view name);
bool isBlockVariable(std::wstring_view name);
bool hasFixedPrecision(std::wstring_view name);
bool takesDotForNone(std::wstring_view name);
// For these the dot is a value of its own.
bool keepsDot(std::wstring_view name);

// Whole numbers whose range is known without asking the host.
struct KnownRange {
  const wchar_t* name;
  int least, most;
};
const KnownRange* knownIntRange(std::wstring_view name);
