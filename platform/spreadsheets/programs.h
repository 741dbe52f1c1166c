#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "platform/spreadsheets/workbook.h"

// The spreadsheet programs that the user has, and what they did for others.
struct SpreadsheetPrograms {
  std::set<std::wstring> missing = {};  // by their registered names
  int running = 0;
  int openWorkbooks = 0;
  int failAt = 0;  // lets the nth call from now on fail
  int calls = 0;
  std::vector<std::wstring> formulas = {};  // that were calculated
  int macros = 0;                           // workbooks whose macros ran
  // Adds what can't be read from a file.
  std::function<void(Workbook&)> onOpen = [](Workbook&) {};
};
