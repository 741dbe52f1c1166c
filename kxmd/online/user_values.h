#pragma once

#include <string>

#include "win/registry.h"

// What the promotions remember of the user, in his part of the registry.

// False when nothing can be read there; a value that isn't there leaves the bytes as they are.
bool readReg(const wchar_t* name, std::string& bytes);
bool writeReg(const wchar_t* name, DWORD type, const void* data, DWORD size);
