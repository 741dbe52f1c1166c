#pragma once

#include <string>
#include <string_view>

// A number as a spreadsheet program shows it in a number format such as "#,##0.00" or "[h]:mm". A format that
// isn't known here shows the plain number. Days count from 1899-12-31, and 1900-02-29 counts as one.
std::wstring numberText(double number, std::wstring_view format);

// Whether the number counts days.
bool isDateFormat(std::wstring_view format);

// The moment as "2024-05-06T07:08:09.000".
std::wstring isoDate(double days);
