#pragma once

#include "kxbase/string.h"

void kxrxGetFontFilename(const wchar_t* font, KxString& file);
// What is drawn with when a drawing's font is missing.
void kxdbSetFontTableData(const wchar_t* alternateFont, const wchar_t* file);
