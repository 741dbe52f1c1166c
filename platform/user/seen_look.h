#pragma once

#include <string>
#include <string_view>

// Windows are shown to the user as lines: a caption, and one for each control.

std::wstring captionOf(std::wstring_view look);

// The caption and the lines that differ from what he saw last; empty when none does. All of it when that was
// another window, or when it has more lines now, or fewer.
std::wstring changesSince(std::wstring_view seen, std::wstring_view look);
