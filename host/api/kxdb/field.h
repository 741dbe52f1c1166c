#pragma once

#include <optional>

#include "kxbase/array.h"
#include "kxdb/open.h"
#include "kxdb/value.h"

struct KxDbFieldData {
  KxString name;
  KxDbValue value;
};

#define KXDB_FIELD_FIELDS(F, OWN)                             \
  OWN(KxString, code, {})                                     \
  OWN(KxArray<KxDbFieldData>, data, KxArray<KxDbFieldData>()) \
  OWN(KxArray<KxDbHardOwnerId>, children, KxArray<KxDbHardOwnerId>())

// Text that is worked out from a code. A field can still be read while it is open for writing.
class KxDbField : public KxDbObject {
  KXRX_DECLARE(KxDbField)
  KXDB_FIELDS(KXDB_FIELD_FIELDS)

 public:
  KxString getFieldCode() const { return code_; }
  Kstx::ErrorStatus setFieldCode(const KxString& code) { return change(code_, code); }

  std::optional<KxDbValue> getData(const KxString& name) const;
  Kstx::ErrorStatus setData(const KxString& name, const KxDbValue& value);

  int childCount() const { return children_.length(); }
  Kstx::ErrorStatus getChild(int index, KxDbField*& child, KxDb::OpenMode mode = KxDb::kForRead) const;
  // The new field stays open for writing, and belongs to the caller when it isn't taken.
  Kstx::ErrorStatus addChild(KxDbField* child);
};
