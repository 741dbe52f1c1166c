#pragma once

#include <vector>

#include "kxdb/database.h"
#include "kxdb/symbol_table.h"

// A symbol table, with the records that are always in it.
struct DefaultTable {
  KxRxClass* (*tableClass)();
  std::vector<const wchar_t*> records;
};
// All that drawings have.
const std::vector<DefaultTable>& defaultTables();

// Of a class; the drawing gets it when it hasn't any.
KxDbObjectPointer<KxDbSymbolTable> openTable(KxDbDatabase& drawing, const KxRxClass* tableClass);
// A new record as every drawing has them; null when the name is taken.
KxDbObjectId addUsualRecord(KxDbSymbolTable& table, const KxString& name);
void addMissingTables(KxDbDatabase& drawing);
// Gives a drawing those tables, records and named objects of every drawing that it hasn't got: all of them to
// a new one, and the later ones to one that an earlier program saved.
void addMissingContents(KxDbDatabase& drawing);
