#pragma once

#include "platform/spreadsheets/sheet_builder.h"

// A sheet of an ".xls" file, from the stream of its records.
Workbook readXls(std::string_view records, const WorkbookPart& wanted);
