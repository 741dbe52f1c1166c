#pragma once

#include "kxbase/array.h"
#include "kxdb/object.h"
#include "kxdb/value.h"

struct KxDbXrecordItem {
  int code = 0;  // the group code, which tells what the value is for
  KxValue value;

  friend bool operator==(const KxDbXrecordItem&, const KxDbXrecordItem&) = default;
};

#define KXDB_XRECORD_MEMBERS(F, OWN) F(KxArray<KxDbXrecordItem>, items, setItems, KxArray<KxDbXrecordItem>())

// Data of an application's own.
class KxDbXrecord : public KxDbObject {
  KXRX_DECLARE(KxDbXrecord)
  KXDB_MEMBERS(KXDB_XRECORD_MEMBERS)
};
