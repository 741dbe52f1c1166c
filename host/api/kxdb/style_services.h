#pragma once

#include "kxbase/rx_object.h"
#include "kxbase/status.h"

class KxDbDimStyleTableRecord;
class KxDbEntity;

// The host's service 4: how objects beside dimensions look that follow a dimension style.
class KxDbDimensionStyleServices : public KxRxObject {
  KXRX_DECLARE(KxDbDimensionStyleServices)

 public:
  static constexpr int kNumber = 4;
  // For a tolerance or a leader.
  virtual Kstx::ErrorStatus getStyleData(const KxDbEntity& entity, KxDbDimStyleTableRecord& data) const = 0;
};
