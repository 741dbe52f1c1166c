#pragma once

#include <string>

#include "platform/spreadsheets/number_format.h"

// Days count from 1899-12-31, and 1900-02-29 counts as one.

// A moment, or a time that has passed, as the section asks for it.
std::wstring dayText(double days, const FormatSection& section);

// The moment as "2024-05-06T07:08:09.000".
std::wstring isoDate(double days);

// A moment such as "2024-05-06", "2024-05-06T07:08:09.5Z" or "07:08:09", or a time that has passed such as
// "PT13H05M00S"; none for anything else.
std::optional<double> daysOfIso(std::string_view text);
