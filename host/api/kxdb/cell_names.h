#pragma once

#include <string>

// As spreadsheets have them: A, B ... Z, AA, AB ...; none below 0.
std::wstring columnLetters(int column);

// Such as B3, for row 2 of column 1.
std::wstring cellName(int row, int column);
