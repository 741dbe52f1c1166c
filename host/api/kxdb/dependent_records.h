#pragma once

#include "kxdb/symbol_table.h"

// Records that came along with an external reference: their names are its block's and their own, with "|"
// between them. Such a record is resolved while the other drawing can be read.
bool kxdbIsDependent(const KxDbSymbolTableRecord& record);
bool kxdbIsResolved(const KxDbSymbolTableRecord& record);
