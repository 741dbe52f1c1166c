#pragma once

#include <map>
#include <string>
#include <utility>

class KxString;

// Numbers such as 1.250: 1250 where points stand between thousands, and 1.25 where they stand before
// decimals.
bool isDoubtful(const KxString& text);

// "The point stands between thousands in C2.", which says how those of some cells were read. Others are no
// matter; mostly it is empty.
std::wstring signsInDoubt(const std::map<std::pair<int, int>, std::wstring>& texts, wchar_t decimal);
