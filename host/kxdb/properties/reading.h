/*
 * Turns the answer of a member function into a KxValue, so that a row can name the function and
 * needs no code of its own. read calls it and lets its type choose among the asValue overloads.
 */
#pragma once

#include "host/kxdb/named_objects.h"
#include "host/kxdb/properties/property.h"
#include "kxdb/object.h"

// How the rows of the property tables read their values.

inline KxValue asValue(double value) { return value; }
inline KxValue asValue(int value) { return value; }
// A switch becomes 1 or 0.
inline KxValue asValue(bool value) { return static_cast<int>(value); }
inline KxValue asValue(const KxString& value) { return value; }
inline KxValue asValue(const KxGePoint3d& value) { return value; }
inline KxValue asValue(const KxGePoint2d& value) { return KxGePoint3d{value.x, value.y, 0}; }
// The vector is set off from the origin.
inline KxValue asValue(const KxGeVector3d& value) { return KxGePoint3d() + value; }
inline KxValue asValue(const KxDbObjectId& value) { return nameInDrawing(value); }

// Finds the class from the type of the member pointer, so a row does not have to name it twice.
template <typename Class, typename Value>
const Class& ownerOf(Value (Class::*)() const, const KxDbObject& object) {
  return static_cast<const Class&>(object);
}

// What the member function answers.
template <auto member>
KxValue read(const KxDbObject& object) {
  return asValue((ownerOf(member, object).*member)());
}
