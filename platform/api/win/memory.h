#pragma once

#include <cstddef>

#include "win/types.h"

// Memory that can be handed to others by its handle. It is read and written while it is locked.
using HGLOBAL = void*;

constexpr UINT GMEM_MOVEABLE = 0x0002;
constexpr UINT GMEM_ZEROINIT = 0x0040;

HGLOBAL GlobalAlloc(UINT options, std::size_t size);
std::size_t GlobalSize(HGLOBAL memory);
void* GlobalLock(HGLOBAL memory);
BOOL GlobalUnlock(HGLOBAL memory);
// Null when the memory was freed, otherwise its handle.
HGLOBAL GlobalFree(HGLOBAL memory);
