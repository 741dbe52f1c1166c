#pragma once

#include <map>
#include <string>

// Number formats that files name by a number alone, or an empty one. The numbers of dates in the languages of
// East Asia mean the Japanese ones in a Japanese session, and else the Chinese ones; those of the region's
// short date the form that fields show.
std::wstring builtInFormat(int number);
// The same in a file that has own formats for some numbers, though none for those of the region.
std::wstring builtInFormat(int number, const std::map<int, std::wstring>& own);
