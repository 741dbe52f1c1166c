#pragma once

#include "platform/spreadsheets/sheet_builder.h"

class ZipArchive;

// A sheet of an ".ods" file, which says of each cell what it shows.
Workbook readOds(const ZipArchive& file, const WorkbookPart& wanted);
