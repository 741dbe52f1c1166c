#pragma once

#include <string>
#include <vector>

#include "platform/spreadsheets/programs.h"
#include "win/types.h"

struct UserSettings {
  std::string language = "en-US";  // with the country, whose dates look like its own
  UINT doubleClickTime = 500;
  UINT caretBlinkTime = 530;
  int dotsPerInch = 96;  // of the screen
  std::vector<std::wstring> runningPrograms = {L"explorer.exe", L"kstx.exe"};
  SpreadsheetPrograms spreadsheets;
};
