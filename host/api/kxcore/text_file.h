#pragma once

#include "kxbase/string.h"

// Reads a whole file of plain text, in whichever encoding it was written. False when it can't be read.
bool kxutReadText(const wchar_t* path, KxString& text);
