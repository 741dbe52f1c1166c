#pragma once

#include <string>

// What the feedback page is told of this program and its computer, as Base64 text. False when any part of it
// is not known.
bool buildClientKey(const wchar_t* iniPath, std::wstring& key);

// Empty when it is not known.
std::wstring windowsProductName();
