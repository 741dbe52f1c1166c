#pragma once

#include <string_view>

#include "platform/spreadsheets/sheet_builder.h"

// One sheet of a workbook's file, of whichever kind its bytes show. What can't be read is an exception that
// says why.
Workbook readWorkbook(std::string_view bytes, const WorkbookPart& wanted = {});
Workbook openWorkbook(const std::wstring& file, const WorkbookPart& wanted = {});
