#pragma once

#include <iterator>
#include <string>

#include "win/profile.h"

inline std::wstring iniText(const wchar_t* path, const wchar_t* section, const wchar_t* key,
                            const wchar_t* otherwise) {
  wchar_t value[260];
  GetPrivateProfileStringW(section, key, otherwise, value, std::size(value), path);
  return value;
}
