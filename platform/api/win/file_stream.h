#pragma once

#include <cstdio>

// Opens a file by its wide name; null when it can't be had.
std::FILE* _wfopen(const wchar_t* name, const wchar_t* mode);
