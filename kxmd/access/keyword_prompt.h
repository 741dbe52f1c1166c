#pragma once

#include "kxbase/string.h"

// Enter answers the default. False for any other end.
bool promptKeywordWithDefault(const wchar_t* prompt, const wchar_t* keywords, const wchar_t* defaultKeyword,
                              KxString& answer);
