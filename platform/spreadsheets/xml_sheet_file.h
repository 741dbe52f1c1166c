#pragma once

#include "platform/spreadsheets/sheet_builder.h"

// A sheet of an XML spreadsheet.
Workbook readXmlSheet(std::string_view text, const WorkbookPart& wanted);
