#pragma once

#include "kxdb/symbol_table.h"

#define KXDB_TEXT_STYLE_FIELDS(F, OWN)                 \
  F(KxString, fileName, setFileName, {})               \
  F(KxString, bigFontFileName, setBigFontFileName, {}) \
  F(double, textSize, setTextSize, 0)                  \
  F(double, xScale, setXScale, 1)                      \
  F(double, obliquingAngle, setObliquingAngle, 0)      \
  F(bool, isShapeFile, setIsShapeFile, false)          \
  F(bool, isVertical, setIsVertical, false)

class KxDbTextStyleTableRecord : public KxDbSymbolTableRecord {
  KXRX_DECLARE(KxDbTextStyleTableRecord)
  KXDB_FIELDS(KXDB_TEXT_STYLE_FIELDS)
};

class KxDbTextStyleTable : public KxDbSymbolTable {
  KXRX_DECLARE(KxDbTextStyleTable)

 protected:
  const KxRxClass* recordClass() const override;
};
