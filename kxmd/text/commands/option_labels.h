#pragma once

#include <cstdint>

#include "kxbase/array.h"
#include "kxbase/string.h"

// An option as its message tells it: "动态(D),D _Dynamic" is shown as "动态(D)".
KxString optionLabel(std::uint32_t stringId, const wchar_t* defaultText);
// "question [label/label] <shown>:"
KxString optionPrompt(const KxString& question, const KxArray<KxString>& labels, const KxString& shown);
