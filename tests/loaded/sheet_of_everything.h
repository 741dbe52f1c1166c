#pragma once

#include <string>
#include <vector>

// Draws something of everything that depends on each other, in lines that a user types.
inline const std::vector<std::wstring> kSheetOfEverything{
    L"-layer make Walls", L"", L"line 0,0 60,0 60,40 0,40 c", L"circle 30,20 10", L"attdef", L"room",
    L"Which?", L"7", L"", L"5,5", L"2", L"circle 5,5 4", L"block", L"tag", L"5,5", L"last", L"5,5", L"",
    L"insert", L"tag", L"10,10", L"Hall", L"dimaligned 0,0 60,0 30,-10", L"dimradius 40,20 50,30",
    // A table with a formula, a text and a field
    L"table 100,0 4 2", L"table edit last a1", L"12.5", L"30", L"=Sum(A1:A2)", L"!key ctrl+enter",
    L"mtext 0,60 50,50", L"Notes", L"!key ctrl+enter", L"field", L"!set 40071 其他", L"!set 40072 系统变量",
    L"!set 40133 luprec", L"!click 40075", L"0,80",
    // A sheet
    L"layout", L"mview 10,10 110,60", L"text 10,80 5 0", L"Sheet", L"", L"model"};
