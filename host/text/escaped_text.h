#pragma once

#include <string>
#include <string_view>

// A plain text as it has to stand in contents with format codes.
std::wstring escapedForContents(std::wstring_view text);
