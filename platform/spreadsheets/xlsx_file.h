#pragma once

#include "platform/spreadsheets/sheet_builder.h"

class ZipArchive;

// A sheet of a ".xlsx" file.
Workbook readXlsx(const ZipArchive& file, const WorkbookPart& wanted);
