#pragma once

#include "clipboard/spreadsheet/item_agent.h"

class KxDbTable;

// Stands in a cell's text where it is broken to fit the column.
constexpr wchar_t kWrapMark = L'\u2029';

// Makes the new table what the sheet is. False when nothing of it is visible.
bool fillTableFromSheetData(COleItemAgent& agent, SheetData& data, KxDbTable& table);

// Breaks texts that are too long for their cells, and makes rows higher for them. Sizes come out in the units
// of the table.
void fitCellTexts(SheetData& data);
// The lines that a spreadsheet hides are left out; merged areas that begin there begin after them.
SheetData dropHiddenLines(SheetData& data);
