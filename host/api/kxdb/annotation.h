#pragma once

#include <optional>

#include "kxbase/array.h"
#include "kxbase/rx_object.h"
#include "kxbase/string.h"

class KxDbDatabase;
class KxDbObject;

// How large an annotative object is in the drawing: its size on paper divided by the factor.
struct KxDbAnnotationScale {
  KxString name;
  double factor = 1;
};

// Those that drawings know.
const KxArray<KxDbAnnotationScale>& kxdbAnnotationScales();
std::optional<KxDbAnnotationScale> kxdbCurrentAnnotationScale(const KxDbDatabase* database);

// Protocol extensions of the classes whose objects can be annotative.
class KxDbAnnotativeObjectPE : public KxRxObject {
  KXRX_DECLARE(KxDbAnnotativeObjectPE)

 public:
  virtual bool annotative(const KxDbObject* object) const = 0;
  // The object is then shown for the current scale.
  virtual void setAnnotative(KxDbObject* object, bool annotative) const = 0;
};

class KxDbPaperOrientationPE : public KxRxObject {
  KXRX_DECLARE(KxDbPaperOrientationPE)

 public:
  virtual bool paperOriented(const KxDbObject* object) const = 0;
  virtual void setPaperOriented(KxDbObject* object, bool oriented) const = 0;
};

class KxDbObjectContextInterface : public KxRxObject {
  KXRX_DECLARE(KxDbObjectContextInterface)

 public:
  virtual bool hasContext(const KxDbObject* object, const KxDbAnnotationScale& scale) const = 0;
};
