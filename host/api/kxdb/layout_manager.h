#pragma once

#include "kxbase/array.h"
#include "kxbase/rx_object.h"
#include "kxbase/status.h"
#include "kxbase/string.h"
#include "kxdb/object_id.h"

class KxDbDatabase;
class KxDbLayout;

constexpr const wchar_t* kKxDbModelLayout = L"Model";

// Hears when the user goes from one layout to another; model space counts as one.
class KxDbLayoutManagerReactor : public KxRxObject {
  KXRX_DECLARE(KxDbLayoutManagerReactor)

 public:
  virtual void layoutToBeSwitched(KxDbObjectId /*from*/, KxDbObjectId /*to*/) {}
  virtual void layoutSwitched(KxDbObjectId /*now*/) {}
};

// The layouts of any drawing, of the one in work when none is given. Names count in any case.
class KxDbLayoutManager : public KxRxObject {
  KXRX_DECLARE(KxDbLayoutManager)

 public:
  // That of model space comes first.
  virtual KxArray<KxDbObjectId> layouts(const KxDbDatabase* database = nullptr) const = 0;
  virtual KxDbObjectId findLayoutNamed(const KxString& name,
                                       const KxDbDatabase* database = nullptr) const = 0;
  virtual KxDbObjectId activeLayout(const KxDbDatabase* database = nullptr) const = 0;

  // An empty sheet.
  virtual Kstx::ErrorStatus createLayout(const KxString& name, KxDbObjectId& layout,
                                         KxDbDatabase* database = nullptr) = 0;
  // With what lies on it, also into another drawing.
  virtual Kstx::ErrorStatus copyLayout(const KxDbLayout* source, const KxString& name,
                                       KxDbDatabase* database = nullptr) = 0;
  virtual Kstx::ErrorStatus setCurrentLayout(const KxString& name, KxDbDatabase* database = nullptr) = 0;

  virtual void addReactor(KxDbLayoutManagerReactor* reactor) = 0;
  virtual void removeReactor(KxDbLayoutManagerReactor* reactor) = 0;
};
