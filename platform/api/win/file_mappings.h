#pragma once

#include <cstddef>

#include "win/handles.h"
#include "win/threads.h"

// Memory with a name, which all programs of the user can reach. It is gone once nobody has a handle or a view
// of it any more. CloseHandle gives a handle back.

constexpr DWORD PAGE_READWRITE = 0x04;
constexpr DWORD FILE_MAP_WRITE = 0x2;
constexpr DWORD FILE_MAP_READ = 0x4;

// Memory of the name that is there already keeps its size and contents. A new one holds zeros.
HANDLE CreateFileMappingW(HANDLE file, void* security, DWORD protection, DWORD sizeHigh, DWORD sizeLow,
                          LPCWSTR name);
// Null when there is no memory of this name.
HANDLE OpenFileMappingW(DWORD access, BOOL inherits, LPCWSTR name);
// A size of 0 means all from there on. Null when that isn't inside the memory.
void* MapViewOfFile(HANDLE mapping, DWORD access, DWORD offsetHigh, DWORD offsetLow, std::size_t size);
BOOL UnmapViewOfFile(const void* view);
