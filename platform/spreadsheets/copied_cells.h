#pragma once

#include <string_view>

#include "platform/spreadsheets/workbook.h"

struct Step;

// The program in which the user copies, which decides what else lies on the clipboard.
enum class CopiedFrom { FirstProgram, WpsProgram };

// Puts some cells on the clipboard as a spreadsheet program does.
void copyCells(const std::wstring& file, const WorkbookSheet& sheet, const WorkbookRange& range,
               CopiedFrom program);

// The step "!copycells FILE!SHEET!B2:F20", or "!copywpscells" with the same. Sheet and range may be left out.
// False when it isn't that, or when it can't be done and its user can't try again.
bool copyCells(const Step& step);
