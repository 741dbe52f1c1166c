#pragma once

#include "clipboard/spreadsheet/item_agent.h"
#include "kxdb/object_id.h"

class KxDbTable;

// Makes the new table what the sheet is.
void fillTableFromXmlSheet(COleItemAgentExcel& agent, const XmlSheet& sheet, KxDbTable& table);
void applyXmlCellFormat(const COleItemAgentExcel& agent, int row, int column, const XmlCell& cell,
                        KxDbTable& table);
void applyMergeList(const COleItemAgent& agent, KxDbTable& table);

// The one that the current drawing uses for new tables; null when there is none.
KxDbObjectId currentTableStyle();
