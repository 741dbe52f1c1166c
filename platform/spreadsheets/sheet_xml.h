#pragma once

#include <string>

#include "platform/spreadsheets/workbook.h"

// Where the cells stand in the text: from its first row and column on, or at their own places.
enum class XmlPlaces { FromTheStart, TheirOwn };

// Some cells of a sheet as an XML spreadsheet, in UTF-8.
std::string sheetXml(const WorkbookSheet& sheet, const WorkbookRange& range, XmlPlaces places);
