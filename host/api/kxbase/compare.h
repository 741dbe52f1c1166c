#pragma once

// 1 when the first text comes first in an alphabetical list, 0 when they are the same there, else -1.
int kxutCompareString(const wchar_t* first, const wchar_t* second);
