#pragma once

#include <string>
#include <string_view>

// A number as a spreadsheet program shows it in a number format such as "#,##0.00" or "[h]:mm".
std::wstring numberText(double number, std::wstring_view format);
// The same for a text, which a format can hide or surround.
std::wstring formattedText(std::wstring_view text, std::wstring_view format);

// Whether the number counts days.
bool isDateFormat(std::wstring_view format);
// Whether the days are those of a calendar, and not a time that has passed.
bool isCalendarFormat(std::wstring_view format);
