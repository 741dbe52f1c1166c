/*
 * Gives the Win32 names fixed sizes, so that LONG has 32 bits even where long has 64, while
 * WPARAM, LPARAM and LRESULT are wide enough to carry a pointer in a message.
 */
#pragma once

#include <cstdint>

using BOOL = int;
using BYTE = std::uint8_t;
using WORD = std::uint16_t;
using DWORD = std::uint32_t;
using UINT = std::uint32_t;
using LONG = std::int32_t;
using WPARAM = std::uintptr_t;
using LPARAM = std::intptr_t;
using LRESULT = std::intptr_t;
using HANDLE = void*;
using WCHAR = wchar_t;
using LPWSTR = wchar_t*;
using LPCWSTR = const wchar_t*;

constexpr BOOL FALSE = 0;
constexpr BOOL TRUE = 1;

/* Stays incomplete here; a type of its own keeps one kind of handle from being passed for another. */
struct HINSTANCE__;
using HINSTANCE = HINSTANCE__*;
using HMODULE = HINSTANCE;
struct HWND__;
using HWND = HWND__*;

struct POINT {
  LONG x = 0;
  LONG y = 0;

  friend bool operator==(const POINT&, const POINT&) = default;
};

struct SIZE {
  LONG cx = 0;
  LONG cy = 0;
};

struct RECT {
  LONG left = 0;
  LONG top = 0;
  LONG right = 0;
  LONG bottom = 0;
};
