#pragma once

#include "kxbase/string.h"
#include "win/dialog.h"

// Whether a file is open anywhere, so that no new one may take its place.
bool isOpenFile(const KxString& path);
void refuseOpenFile(const wchar_t* caption = nullptr, UINT buttons = MB_OK);
