#pragma once

#include <type_traits>

#include "kxbase/status.h"
#include "kxdb/object_id.h"

// A database class lists its members once, in the order in which they are filed, with two macros that the
// list is given: F for a member with a getter and a setter, OWN for one whose access the class writes itself.
//
// New members go to the end of their list: drawings that were saved without them stay readable that way.
//
//   #define KXDB_CIRCLE_MEMBERS(F, OWN) F(KxGePoint3d, center, setCenter, {}) OWN(double, radius, 0)
//
// KXDB_MEMBERS in the class makes the members (center_, radius_), the access and the filing of that list.

template <typename Type>
using KxDbMemberValue = std::conditional_t<std::is_base_of_v<KxDbObjectId, Type>, KxDbObjectId, Type>;

#define KXDB_NOTHING(...)
#define KXDB_MEMBER_ACCESS(Type, name, setter, initial)  \
  KxDbMemberValue<Type> name() const { return name##_; } \
  Kstx::ErrorStatus setter(const KxDbMemberValue<Type>& value) { return change(name##_, value); }
#define KXDB_MEMBER_STORAGE(Type, name, setter, initial) Type name##_ = initial;
#define KXDB_OWN_MEMBER(Type, name, initial) Type name##_ = initial;

#define KXDB_MEMBER_LIST(LIST)           \
 public:                                 \
  LIST(KXDB_MEMBER_ACCESS, KXDB_NOTHING) \
                                         \
 private:                                \
  friend class ObjectAccess;             \
  LIST(KXDB_MEMBER_STORAGE, KXDB_OWN_MEMBER)

#define KXDB_MEMBERS(LIST)                               \
 protected:                                              \
  void writeMembers(KxDbDwgFiler& filer) const override; \
  void readMembers(KxDbDwgFiler& filer) override;        \
  KXDB_MEMBER_LIST(LIST)
