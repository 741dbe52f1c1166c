#pragma once

#include <string_view>
#include <vector>

#include "kxdb/value.h"

class KxDbObject;
class KxRxClass;

// What users and other programs know of an object by a name.
struct ObjectProperty {
  // A length or an area is what somebody measures; other numbers only place an object or say how it is drawn.
  enum Type { kInteger, kReal, kLength, kArea, kDirection, kTurn, kPoint, kText, kSwitch, kChoice, kColor };

  const wchar_t* name;         // in field codes and for other programs
  const wchar_t* displayName;  // for users
  Type type;
  KxValue (*get)(const KxDbObject& object);
  std::vector<const wchar_t*> choices = {};  // what the numbers of a property mean, where they mean something
  int firstChoice = 0;

  // A part of a point has a name of its own.
  std::vector<std::wstring> elementNames() const;
  // The value as users read it.
  KxValue shown(const KxDbObject& object) const;
};

// Those of a class and of its ancestors, which come first. What other programs know a property by is its
// place here, from 1 on.
std::vector<const ObjectProperty*> propertiesOf(const KxRxClass* objectClass);
// In any case; null when there is none.
const ObjectProperty* findProperty(const KxRxClass* objectClass, std::wstring_view name);

// The properties that a class adds to those of its ancestors.
struct ClassProperties {
  KxRxClass* (*objectClass)();
  std::vector<ObjectProperty> properties;
};
const std::vector<ClassProperties>& generalProperties();
const std::vector<ClassProperties>& curveProperties();
const std::vector<ClassProperties>& textProperties();
const std::vector<ClassProperties>& blockProperties();
