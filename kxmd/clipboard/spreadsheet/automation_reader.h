#pragma once

#include "clipboard/spreadsheet/item_agent.h"
#include "clipboard/spreadsheet/spreadsheet_program.h"

// Reads copied cells through a spreadsheet program. The agent has its data afterwards, unless that failed.
bool readClipboardWorkbook(COleItemAgent& agent);
bool readWpsClipboardSheet(COleItemAgent& agent);

void readWorkbookFile(COleItemAgent& agent, const KxString& path);
bool readWorkbookWithKet(COleItemAgent& agent, const KxString& path, int rows, int columns);

// Where the copied cells are: places within an object of the program.
struct CopiedRange {
  AutomationObject cells;
  int firstRow = 1;
  int firstColumn = 1;
  int rowCount = 0;
  int columnCount = 0;
  // Of the cells' own first row and column, which they count from.
  int rowsBefore = 0;
  int columnsBefore = 0;
};
// None when the name of the range can't be read.
std::optional<CopiedRange> locateCopiedRange(const COleItemAgent& agent, const AutomationObject& sheet);

// How many bytes of the block belong to the file; none when it is damaged.
std::optional<std::size_t> compoundFileLength(std::string_view block);
// The text in a published object descriptor that names what was copied; none when it is damaged.
std::optional<KxString> sourceOfCopyIn(std::string_view descriptor);
