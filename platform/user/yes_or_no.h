#pragma once

#include <optional>
#include <string_view>

enum class YesOrNo { Yes, No };

// What a line says to a question for one of them, in any form that prompts and message boxes take; none for
// every other line.
std::optional<YesOrNo> yesOrNo(std::wstring_view line);

// Whether it says OK to a message, or "*" for all that there is. Neither is missed where there was nothing.
bool takesWhatThereIs(std::wstring_view line);
