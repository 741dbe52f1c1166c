#pragma once

#include "host/kxdb/file/drawing_text.h"
#include "kxbase/rx_class.h"

// What decides to whom an object may belong.
struct ObjectKind {
  static ObjectKind of(const KxDbObject& object);
  // Without a class for one that isn't known.
  static ObjectKind of(const StoredDrawing::Object& object);

  bool is(const KxRxClass* ancestor) const { return record && record->isDerivedFrom(ancestor); }

  const KxRxClass* record = nullptr;
  bool isDimensionBlock = false;  // which belongs to its dimension, and to no table
};

bool mayOwn(const ObjectKind& owner, const ObjectKind& object);
// These are worth nothing without their owners.
bool isVertex(const ObjectKind& object);
