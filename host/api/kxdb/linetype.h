#pragma once

#include "kxdb/symbol_table.h"

#define KXDB_LINETYPE_MEMBERS(F, OWN)                                                      \
  F(KxString, asciiDescription, setAsciiDescription, {})                                   \
  F(KxArray<double>, dashLengths, setDashLengths, KxArray<double>())                       \
  F(KxArray<KxDbHardPointerId>, shapeStyles, setShapeStyles, KxArray<KxDbHardPointerId>()) \
  F(KxString, text, setText, {})

// Dashes are above 0, gaps below. The shapes or the text that stand among them are drawn with the styles.
class KxDbLinetypeTableRecord : public KxDbSymbolTableRecord {
  KXRX_DECLARE(KxDbLinetypeTableRecord)
  KXDB_MEMBERS(KXDB_LINETYPE_MEMBERS)
};

class KxDbLinetypeTable : public KxDbSymbolTable {
  KXRX_DECLARE(KxDbLinetypeTable)

 public:
  const KxRxClass* recordClass() const override;
};

constexpr const wchar_t* kKxDbByLayer = L"ByLayer";
constexpr const wchar_t* kKxDbByBlock = L"ByBlock";
constexpr const wchar_t* kKxDbContinuous = L"Continuous";
