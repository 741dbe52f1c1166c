/*
 * Collects the properties of a class from the four tables and makes their values readable. The
 * list is built anew at each call, from the topmost ancestor down, but its pointers lead to rows
 * that stay where they are.
 */
#include "host/kxdb/properties/property.h"

#include <algorithm>

#include "host/kxdb/value_format.h"
#include "kxbase/rx_class.h"
#include "strings/characters.h"

std::vector<std::wstring> ObjectProperty::elementNames() const {
  if (type != kPoint) return {};
  const std::wstring whole = displayName;
  return {whole + L" X", whole + L" Y", whole + L" Z"};
}

KxValue ObjectProperty::shown(const KxDbObject& object) const {
  KxValue value = get(object);
  if (type == kDirection) value.setUnitType(kDirectionUnit);
  if (type == kTurn) value.setUnitType(kTurnUnit);
  if (type == kArea) value.setFormat(L"%qf1");
  const int* number = value.get<int>();
  // The choices are counted from firstChoice: with 1 as the first, 3 is the choice at index 2.
  // Without an int, or outside the list, the value itself is shown.
  const int choice = number ? *number - firstChoice : -1;
  return choice >= 0 && choice < static_cast<int>(choices.size())
             ? KxValue(choices[static_cast<std::size_t>(choice)])
             : value;
}

// A class may know better what a property of its ancestors is.
static void putIn(const ObjectProperty& property, std::vector<const ObjectProperty*>& all) {
  const auto earlier = std::find_if(all.begin(), all.end(), [&](const ObjectProperty* other) {
    return std::wstring_view(other->name) == property.name;
  });
  if (earlier == all.end())
    all.push_back(&property);
  else
    *earlier = &property;
}

std::vector<const ObjectProperty*> propertiesOf(const KxRxClass* objectClass) {
  // Ends the walk up through the parents.
  if (!objectClass) return {};
  std::vector<const ObjectProperty*> all = propertiesOf(objectClass->myParent());
  for (const auto* table : {&generalProperties(), &curveProperties(), &textProperties(), &blockProperties()})
    for (const ClassProperties& row : *table)
      if (row.objectClass() == objectClass)
        for (const ObjectProperty& property : row.properties) putIn(property, all);
  return all;
}

const ObjectProperty* findProperty(const KxRxClass* objectClass, std::wstring_view name) {
  const std::vector<const ObjectProperty*> all = propertiesOf(objectClass);
  // From the end, so that the class nearest to the object wins where names differ only in case;
  // putIn keeps both of those.
  const auto found = std::find_if(all.rbegin(), all.rend(), [&](const ObjectProperty* property) {
    return text::equalNoCase(property->name, name);
  });
  return found == all.rend() ? nullptr : *found;
}
