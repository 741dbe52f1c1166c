#pragma once

#include <algorithm>
#include <functional>
#include <variant>
#include <vector>

#include "kxdb/filer.h"

class KxDbObject;

struct StoredId {
  KxDbReference kind;
  KxDbObjectId id;

  bool isOwned() const { return kind == KxDbReference::SoftOwner || kind == KxDbReference::HardOwner; }
  friend bool operator==(const StoredId&, const StoredId&) = default;
};
// The members of a class come after it, those of a struct between its marks.
using StoredValue = std::variant<bool, int, std::int64_t, double, KxGePoint3d, KxString,
                                 KxArray<std::uint8_t>, StoredId, const KxRxClass*, KxDbStructMark>;

// Where the members of a class begin in a list.
template <typename Place>
Place findClass(Place first, Place last, const KxRxClass* record) {
  return std::find_if(first, last, [&](const StoredValue& value) {
    const auto* own = std::get_if<const KxRxClass*>(&value);
    return own && *own == record;
  });
}

// All members of an object, in the order in which it files them.
class ObjectRecord {
 public:
  ObjectRecord() = default;
  explicit ObjectRecord(const KxDbObject& object);

  // Gives the members to an object of the same class, past all open rules. eFilerError when they don't fit
  // it.
  Kstx::ErrorStatus writeTo(KxDbObject& object) const;

  // Replaces every id. Ids that become null leave the lists they stand in.
  void translate(const std::function<KxDbObjectId(const StoredId&)>& change);

  std::vector<StoredValue> values;

  friend bool operator==(const ObjectRecord&, const ObjectRecord&) = default;
};
