#pragma once

#include "kxdb/symbol_table.h"

// Named like the system variables that they give their values to. What a user sets for a style counts for new
// dimensions only: the style has that as another record, which stands in no table.
#define KXDB_DIMENSION_STYLE_MEMBERS(F, OWN)      \
  F(KxDbHardPointerId, dimtxsty, setDimtxsty, {}) \
  F(KxDbHardPointerId, dimblk, setDimblk, {})     \
  F(double, dimscale, setDimscale, 1)             \
  F(double, dimlfac, setDimlfac, 1)               \
  F(double, dimtxt, setDimtxt, 2.5)               \
  F(double, dimasz, setDimasz, 2.5)               \
  F(double, dimexo, setDimexo, 0.625)             \
  F(double, dimexe, setDimexe, 1.25)              \
  F(double, dimgap, setDimgap, 0.625)             \
  F(int, dimdec, setDimdec, 2)                    \
  OWN(KxDbHardOwnerId, valuesInUse, {})

// How dimensions look. Without a block of their own the arrows are filled ones.
class KxDbDimStyleTableRecord : public KxDbSymbolTableRecord {
  KXRX_DECLARE(KxDbDimStyleTableRecord)
  KXDB_MEMBERS(KXDB_DIMENSION_STYLE_MEMBERS)
};

class KxDbDimStyleTable : public KxDbSymbolTable {
  KXRX_DECLARE(KxDbDimStyleTable)

 public:
  const KxRxClass* recordClass() const override;
};
