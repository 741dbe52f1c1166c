#pragma once

#include "host/kxdb/file/drawing_text.h"
#include "kxbase/rx_class.h"

// What decides to whom an object may belong.
struct ObjectKind {
  static ObjectKind of(const KxDbObject& object);
  // Without a class for one that isn't known.
  static ObjectKind of(const StoredDrawing::Object& object);
  static ObjectKind of(const KxRxClass* record, const ObjectRecord& members);

  bool is(const KxRxClass* ancestor) const { return record && record->isDerivedFrom(ancestor); }
  // These are worth nothing without their owners.
  bool isVertex() const;

  const KxRxClass* record = nullptr;
  bool isDimensionBlock = false;  // which belongs to its dimension, and to no table
};

// Where an object names another one as its own.
struct OwningPlace {
  const KxRxClass* part = nullptr;  // the class whose member it is
  bool isListed = false;            // with others
};
bool mayOwn(const ObjectKind& owner, const OwningPlace& place, const ObjectKind& object);

// Calls back for each one that isn't null, and may change it.
template <typename Values, typename Visit>
void eachOwned(Values& members, Visit visit) {
  OwningPlace place;
  for (int listed = 0; auto& value : members) {
    if (const auto* part = std::get_if<const KxRxClass*>(&value)) place.part = *part;
    if (const int* count = std::get_if<int>(&value)) listed = *count;
    auto* reference = std::get_if<StoredId>(&value);
    if (!reference) continue;
    place.isListed = listed > 0;
    if (place.isListed) --listed;
    if (reference->isOwned() && !reference->id.isNull()) visit(*reference, place);
  }
}
