#pragma once

#include "kxbase/string.h"

class KxDbEntity;

// The contents with placeholders for fields, so that a text with only an empty field isn't empty.
KxString rawContents(const KxDbEntity& text);
// Whether contents have nothing but codes for the format of text.
bool isOnlyFormatCodes(std::wstring_view contents);
