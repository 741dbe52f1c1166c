#pragma once

#include "kxdb/table.h"
#include "kxdb/table_style.h"

// How the cells of a style look, as the table's own style says; like plain data when it has none of that
// name.
KxDbTableCellStyle lookOf(const KxDbTable& table, const KxString& style);
bool hasCellStyle(const KxDbTable& table, const KxString& style);
