/*
 * Turns the member list of a class into matching functions that write and read its members through
 * a filer. KXDB_DEFINE_WALK generates both from one list, so their order can't drift apart: first
 * the parent's members, then the mark of the class, then its own. Overloading picks the way for
 * each type, and structs and lists go through the same overloads again for what they contain.
 * Reading leaves out members that the filer doesn't have, which keep their values.
 */
#pragma once

#include <tuple>
#include <type_traits>

#include "kxbase/array.h"
#include "kxdb/color.h"
#include "kxdb/filer.h"

// How each type of member is filed. A failure stays in the filer's status, so that a walk may go on over it.

inline void writeMember(KxDbDwgFiler& filer, bool value) { filer.writeBool(value); }
inline void readMember(KxDbDwgFiler& filer, bool& value) { filer.readBool(value); }
inline void writeMember(KxDbDwgFiler& filer, int value) { filer.writeInt(value); }
inline void readMember(KxDbDwgFiler& filer, int& value) { filer.readInt(value); }
inline void writeMember(KxDbDwgFiler& filer, std::int64_t value) { filer.writeInt64(value); }
inline void readMember(KxDbDwgFiler& filer, std::int64_t& value) { filer.readInt64(value); }
inline void writeMember(KxDbDwgFiler& filer, double value) { filer.writeDouble(value); }
inline void readMember(KxDbDwgFiler& filer, double& value) { filer.readDouble(value); }
inline void writeMember(KxDbDwgFiler& filer, const KxGePoint3d& value) { filer.writePoint(value); }
inline void readMember(KxDbDwgFiler& filer, KxGePoint3d& value) { filer.readPoint(value); }
inline void writeMember(KxDbDwgFiler& filer, const KxString& value) { filer.writeString(value); }
inline void readMember(KxDbDwgFiler& filer, KxString& value) { filer.readString(value); }
// Being no template, this pair wins over the one for lists below, so bytes are filed in one piece
// and not as a length with a number for each.
inline void writeMember(KxDbDwgFiler& filer, const KxArray<std::uint8_t>& value) { filer.writeBytes(value); }
inline void readMember(KxDbDwgFiler& filer, KxArray<std::uint8_t>& value) { filer.readBytes(value); }

void writeMember(KxDbDwgFiler& filer, const KxGePoint2d& value);
void readMember(KxDbDwgFiler& filer, KxGePoint2d& value);
void writeMember(KxDbDwgFiler& filer, const KxGeVector3d& value);
void readMember(KxDbDwgFiler& filer, KxGeVector3d& value);
void writeMember(KxDbDwgFiler& filer, const KxCmColor& value);
void readMember(KxDbDwgFiler& filer, KxCmColor& value);
void writeMember(KxDbDwgFiler& filer, const KxCmTransparency& value);
void readMember(KxDbDwgFiler& filer, KxCmTransparency& value);

template <typename Enum>
requires std::is_enum_v<Enum>
void writeMember(KxDbDwgFiler& filer, Enum value) { filer.writeInt(static_cast<int>(value)); }
template <typename Enum>
requires std::is_enum_v<Enum>
void readMember(KxDbDwgFiler& filer, Enum& value) {
  // Starts from the present value, so a read that fails without setting the number leaves the enum
  // as it was.
  int number = static_cast<int>(value);
  filer.readInt(number);
  value = static_cast<Enum>(number);
}

void writeId(KxDbDwgFiler& filer, KxDbReference kind, const KxDbObjectId& id);
void readId(KxDbDwgFiler& filer, KxDbReference kind, KxDbObjectId& id);
// The kind of reference is part of the member's type, so a member list needn't mention it.
template <KxDbReference kind>
void writeMember(KxDbDwgFiler& filer, const KxDbReferenceId<kind>& id) {
  writeId(filer, kind, id);
}
template <KxDbReference kind>
void readMember(KxDbDwgFiler& filer, KxDbReferenceId<kind>& id) {
  readId(filer, kind, id);
}

// An item whose object didn't come along leaves its list.
template <typename Item>
bool isLost(const Item&) {
  // Plain values have nothing to lose. The overload for ids below is more specialized and is
  // chosen for them.
  return false;
}
template <KxDbReference kind>
bool isLost(const KxDbReferenceId<kind>& id) {
  return id.isNull();
}

// A struct is filed by its members, which a function lists for both directions:
//
//   static auto membersOf(const KxDbXrecordItem*) {
//     return std::tuple(&KxDbXrecordItem::code, &KxDbXrecordItem::value);
//   }
template <typename Struct>
concept HasMembers = requires(const Struct* value) {
  // Only the pointer's type matters: it selects the struct's own membersOf.
  membersOf(value);
};

template <HasMembers Struct>
void writeMember(KxDbDwgFiler& filer, const Struct& value) {
  filer.writeMark(KxDbStructMark::Start);
  // The comma fold runs from left to right, so the members are filed in the order of the tuple.
  // Changing that order changes what is filed.
  std::apply([&](auto... member) { (writeMember(filer, value.*member), ...); }, membersOf(&value));
  filer.writeMark(KxDbStructMark::End);
}
template <typename Type>
void readMemberIfThere(KxDbDwgFiler& filer, Type& value) {
  // An earlier file may end a class or struct before members that were added later, so new members
  // belong at the end of their list. The overloads for structs and lists stand below, but are
  // still found through the type of the filer when this is instantiated.
  if (filer.hasMember()) readMember(filer, value);
}
template <HasMembers Struct>
void readMember(KxDbDwgFiler& filer, Struct& value) {
  filer.readMark(KxDbStructMark::Start);
  std::apply([&](auto... member) { (readMemberIfThere(filer, value.*member), ...); }, membersOf(&value));
  filer.readMark(KxDbStructMark::End);
}

template <typename Item>
void writeMember(KxDbDwgFiler& filer, const KxArray<Item>& list) {
  filer.writeInt(list.length());
  for (const Item& item : list) writeMember(filer, item);
}
template <typename Item>
void readMember(KxDbDwgFiler& filer, KxArray<Item>& list) {
  // Stays 0 when the length can't be read, which gives an empty list, as does a negative length.
  int length = 0;
  filer.readInt(length);
  list.removeAll();
  // Stops at the first failure, so a damaged length of a billion doesn't keep the loop running
  // over a filer that has nothing more to give.
  for (int i = 0; i < length && filer.filerStatus() == Kstx::eOk; ++i) {
    // A fresh item each time: members that the filer doesn't have keep their defaults and not the
    // values of the item before.
    Item item{};
    readMember(filer, item);
    // The list may become shorter than its filed length: of three ids whose second is null, two
    // are kept. Positions in the file and in the list therefore needn't agree.
    if (filer.filerStatus() == Kstx::eOk && !isLost(item)) list.append(item);
  }
}

// The run-time class of a database class, with the walk over the members it lists.
#define KXDB_WRITE_MEMBER(Type, name, ...) writeMember(filer, name##_);
// The member's field is its listed name with an underscore. Further arguments of the list are
// ignored here.
#define KXDB_READ_MEMBER(Type, name, ...) readMemberIfThere(filer, name##_);
// LIST is a macro that calls one of two macros for each member; a walk treats both sorts alike and
// so passes the same one twice.
#define KXDB_DEFINE_WALK(Class, Parent, LIST)           \
  void Class::writeMembers(KxDbDwgFiler& filer) const { \
    Parent::writeMembers(filer);                        \
    filer.writeClass(Class::desc());                    \
    LIST(KXDB_WRITE_MEMBER, KXDB_WRITE_MEMBER)          \
  }                                                     \
  void Class::readMembers(KxDbDwgFiler& filer) {        \
    Parent::readMembers(filer);                         \
    filer.readClass(Class::desc());                     \
    LIST(KXDB_READ_MEMBER, KXDB_READ_MEMBER)            \
  }
#define KXDB_DEFINE(Class, Parent, dxfName, LIST) \
  KXRX_DEFINE(Class, Parent, dxfName)             \
  KXDB_DEFINE_WALK(Class, Parent, LIST)
#define KXDB_DEFINE_ABSTRACT(Class, Parent, LIST) \
  KXRX_DEFINE_ABSTRACT(Class, Parent)             \
  KXDB_DEFINE_WALK(Class, Parent, LIST)
