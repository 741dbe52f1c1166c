/*
 * Registers three kinds of named records (linetypes, dimension styles and registered applications)
 * and their tables with the runtime class system. Each table answers recordClass() with the class
 * of its own records, so code that holds a plain symbol table can ask which kind belongs there.
 */
#include "host/kxdb/file/member_walk.h"
#include "kxdb/dimension_style.h"
#include "kxdb/linetype.h"
#include "kxdb/registered_application.h"

KXDB_DEFINE(KxDbLinetypeTableRecord, KxDbSymbolTableRecord, L"LTYPE", KXDB_LINETYPE_MEMBERS)
KXRX_DEFINE(KxDbLinetypeTable, KxDbSymbolTable, nullptr)
KXDB_DEFINE(KxDbDimStyleTableRecord, KxDbSymbolTableRecord, L"DIMSTYLE", KXDB_DIMENSION_STYLE_MEMBERS)
KXRX_DEFINE(KxDbDimStyleTable, KxDbSymbolTable, nullptr)
KXRX_DEFINE(KxDbRegAppTableRecord, KxDbSymbolTableRecord, L"APPID")
KXRX_DEFINE(KxDbRegAppTable, KxDbSymbolTable, nullptr)

const KxRxClass* KxDbLinetypeTable::recordClass() const { return KxDbLinetypeTableRecord::desc(); }
const KxRxClass* KxDbDimStyleTable::recordClass() const { return KxDbDimStyleTableRecord::desc(); }
const KxRxClass* KxDbRegAppTable::recordClass() const { return KxDbRegAppTableRecord::desc(); }
