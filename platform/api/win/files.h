#pragma once

#include "win/types.h"

constexpr UINT MAX_PATH = 260;

// The user's own folder for files that are soon gone, with a backslash at its end. Answers the length, and 0
// when there is none.
DWORD GetTempPathW(DWORD size, LPWSTR path);
// Where the system's own programs are.
UINT GetSystemDirectoryW(LPWSTR path, UINT size);

// Makes a new, empty file in the folder, whose name begins with the prefix, and gives its path; the buffer
// has room for MAX_PATH characters. Answers 0 when that fails.
UINT GetTempFileNameW(LPCWSTR folder, LPCWSTR prefix, UINT unique, LPWSTR path);

constexpr DWORD MOVEFILE_REPLACE_EXISTING = 1;
BOOL MoveFileExW(LPCWSTR from, LPCWSTR to, DWORD flags);
BOOL CopyFileW(LPCWSTR from, LPCWSTR to, BOOL onlyNew);
BOOL DeleteFileW(LPCWSTR path);
