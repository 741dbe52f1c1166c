#pragma once

#include <optional>

#include "kxbase/string.h"

// Codes that the model holds as one character.
constexpr wchar_t kParagraphBreak[] = L"\\P";
constexpr wchar_t kColumnBreak[] = L"\\N";  // also ends its paragraph
constexpr wchar_t kMaskBreak[] = L"\\X";
constexpr wchar_t kHardSpace[] = L"\\~";
constexpr wchar_t kPercentSign[] = L"%%%";
constexpr wchar_t kMeasurementMark[] = L"<>";

// The character that is drawn for a character fragment's text: itself, or the sign that a percent code stands
// for. None for breaks and other codes.
std::optional<wchar_t> drawnCharacter(const KxString& text);
