#pragma once

#include "kxbase/array.h"
#include "kxdb/dimension.h"

// The host's service 6.
class KxDbDimensionServices : public KxRxObject {
  KXRX_DECLARE(KxDbDimensionServices)

 public:
  static constexpr int kNumber = 6;
  static constexpr int kNoContext = -1;  // the dimension's own data

  // The scales for which the dimension keeps data of their own.
  virtual KxArray<int> contexts(const KxDbDimension& dimension) const = 0;
  virtual KxDbDimensionData data(const KxDbDimension& dimension, int context) const = 0;
  virtual void setData(KxDbDimension& dimension, int context, const KxDbDimensionData& data) const = 0;
};

// Notes for views that show the drawing elsewhere.
void KxDbRecomputeDimCtx(KxDbDimension* dimension);
void kxdbUpdateOtherLayoutEnt(KxDbDimension* dimension);
