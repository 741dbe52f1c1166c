#pragma once

#include "kxdb/symbol_table.h"

// An application that leaves data of its own with objects.
class KxDbRegAppTableRecord : public KxDbSymbolTableRecord {
  KXRX_DECLARE(KxDbRegAppTableRecord)
};

class KxDbRegAppTable : public KxDbSymbolTable {
  KXRX_DECLARE(KxDbRegAppTable)

 public:
  const KxRxClass* recordClass() const override;
};
