#pragma once

#include "win/handles.h"

struct FILETIME {  // in steps of 100 ns since 1601, universal time
  DWORD dwLowDateTime;
  DWORD dwHighDateTime;
};
void GetSystemTimeAsFileTime(FILETIME* time);

constexpr DWORD FILE_ATTRIBUTE_DIRECTORY = 0x10;

struct WIN32_FIND_DATAW {
  DWORD dwFileAttributes;
  FILETIME ftLastWriteTime;
  WCHAR cFileName[260];
};

// Goes over what lies in a folder, in the order of the names. The pattern is the folder with \* behind it; no
// other one finds anything here. INVALID_HANDLE_VALUE when there is nothing.
HANDLE FindFirstFileW(LPCWSTR pattern, WIN32_FIND_DATAW* found);
BOOL FindNextFileW(HANDLE search, WIN32_FIND_DATAW* found);
BOOL FindClose(HANDLE search);
