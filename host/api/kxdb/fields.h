#pragma once

#include <type_traits>

#include "kxbase/status.h"
#include "kxdb/object_id.h"

// A database class lists its fields once, in the order in which they are filed, with two macros that the list
// is given: F for a field with a getter and a setter, OWN for one whose access the class writes itself.
//
//   #define KXDB_CIRCLE_FIELDS(F, OWN) F(KxGePoint3d, center, setCenter, {}) OWN(double, radius, 0)
//
// KXDB_FIELDS in the class makes the members (center_, radius_), the access and the filing of that list.

template <typename Type>
using KxDbFieldValue = std::conditional_t<std::is_base_of_v<KxDbObjectId, Type>, KxDbObjectId, Type>;

#define KXDB_NOTHING(...)
#define KXDB_FIELD_ACCESS(Type, name, setter, initial)  \
  KxDbFieldValue<Type> name() const { return name##_; } \
  Kstx::ErrorStatus setter(const KxDbFieldValue<Type>& value) { return change(name##_, value); }
#define KXDB_FIELD_MEMBER(Type, name, setter, initial) Type name##_ = initial;
#define KXDB_OWN_MEMBER(Type, name, initial) Type name##_ = initial;

#define KXDB_FIELD_MEMBERS(LIST)        \
 public:                                \
  LIST(KXDB_FIELD_ACCESS, KXDB_NOTHING) \
                                        \
 private:                               \
  LIST(KXDB_FIELD_MEMBER, KXDB_OWN_MEMBER)

#define KXDB_FIELDS(LIST)                               \
 protected:                                             \
  void writeFields(KxDbDwgFiler& filer) const override; \
  void readFields(KxDbDwgFiler& filer) override;        \
  KXDB_FIELD_MEMBERS(LIST)
