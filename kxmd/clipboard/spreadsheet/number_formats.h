#pragma once

#include "clipboard/spreadsheet/item_agent.h"

// Cells with a number format get the texts that a spreadsheet program shows for them. Without one they keep
// their own.
void formatCellTextsThroughApplication(COleItemAgentExcel& agent);

// A format of an XML spreadsheet as the program takes it, without colours and languages.
KxString convertNumberFormat(const COleItemAgentExcel& agent, const KxString& format, bool isDate);
