#pragma once

#include <string>

// Number formats that files name by a number alone, or an empty one. The numbers of dates in the languages of
// East Asia mean the Chinese ones, and those of the region's short date the form that fields show.
std::wstring builtInFormat(int number);
// Whether a file can't mean another format by the number.
bool isRegionalFormat(int number);
