#pragma once

#include "kxdb/color.h"
#include "kxdb/symbol_table.h"

#define KXDB_LAYER_MEMBERS(F, OWN)                                     \
  OWN(bool, isFrozen, false)                                           \
  F(bool, isOff, setIsOff, false)                                      \
  F(bool, isLocked, setIsLocked, false)                                \
  F(KxCmColor, color, setColor, KxCmColor(KxCmEntityColor::kByACI, 7)) \
  F(KxDbHardPointerId, linetypeObjectId, setLinetypeObjectId, {})      \
  F(KxDbHardPointerId, plotStyleNameId, setPlotStyleName, {})          \
  F(KxDbHardPointerId, materialId, setMaterialId, {})                  \
  F(bool, isReconciled, setIsReconciled, true)

// The user has seen every layer that is reconciled. Entities on a locked layer can't be opened for writing.
// Without a linetype their lines are continuous.
class KxDbLayerTableRecord : public KxDbSymbolTableRecord {
  KXRX_DECLARE(KxDbLayerTableRecord)
  KXDB_MEMBERS(KXDB_LAYER_MEMBERS)

 public:
  bool isFrozen() const { return isFrozen_; }
  // The current one can't be.
  Kstx::ErrorStatus setIsFrozen(bool isFrozen);
};

class KxDbLayerTable : public KxDbSymbolTable {
  KXRX_DECLARE(KxDbLayerTable)

 public:
  const KxRxClass* recordClass() const override;
};
