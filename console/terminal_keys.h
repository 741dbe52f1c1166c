#pragma once

#include <optional>
#include <string>
#include <string_view>

// The name of a key that types no character, such as "ctrl+left", by what a terminal sends for it.
std::optional<std::wstring> terminalKey(std::string_view sent);
