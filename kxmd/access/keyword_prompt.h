#pragma once

#include <optional>

#include "kxbase/string.h"

// A keyword in its global form; the default for Enter alone, and none when the user gives up.
std::optional<KxString> askKeyword(const KxString& keywords, const KxString& prompt,
                                   const wchar_t* defaultKeyword = L"");
bool isKeyword(const KxString& answer, const wchar_t* keyword);
