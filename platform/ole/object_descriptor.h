#pragma once

#include <string>
#include <vector>

#include "win/types.h"

// What a program says of a copied object, in the published layout. Here it tells only what it was copied
// from.
std::string objectDescriptor(const std::wstring& source);
// Empty when the record is damaged.
std::wstring sourceIn(const std::vector<BYTE>& descriptor);
