#pragma once

#include <string>
#include <string_view>

// A number as a spreadsheet program shows it in a number format such as "#,##0.00" or "[h]:mm".
std::wstring numberText(double number, std::wstring_view format);
// The same for a text, which a format can hide or surround.
std::wstring formattedText(std::wstring_view text, std::wstring_view format);

// Whether the number counts days.
bool isDateFormat(std::wstring_view format);
// A number of a file that counts its days from 1904. Only those of a calendar are moved, not times that have
// passed.
double countedFrom1904(double number, std::wstring_view format);
