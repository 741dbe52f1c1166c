#pragma once

#include <optional>

#include "kxbase/string.h"

// A keyword in its global form; the default for Enter alone, and none when the user gives up.
std::optional<KxString> askKeyword(const KxString& keywords, const KxString& prompt,
                                   const wchar_t* defaultKeyword = L"");
// Asks the user about a file that is there already.
bool mayReplaceFile(const KxString& path);
bool isKeyword(const KxString& answer, const wchar_t* keyword);
