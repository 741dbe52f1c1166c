#pragma once

#include <string>
#include <string_view>

#include "kxbase/string.h"
#include "win/types.h"

// What stands in the field of a dialog that asks for a file.
std::wstring typedFileName(HWND dialog);
// Tells the user what is wrong with it. The dialog waits for another name, if he sees it.
void refuseFileName(HWND dialog, const KxString& complaint, std::wstring_view extension);
