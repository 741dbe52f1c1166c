#pragma once

#include <vector>

#include "kxbase/string.h"
#include "kxdb/object_id.h"

// How the value of a property is written. What follows kText are styles of yes and no, then of names.
enum PropertyKind : unsigned {
  kNoProperty,
  kIntegerProperty,
  kRealProperty,
  kAreaProperty,
  kAngleProperty,
  kDateProperty,
  kPointProperty,
  kLineweightProperty,
  kScaleProperty,
  kTextProperty,
  kBooleanProperty,
  kNameProperty = 15
};

// What an object says about itself.
struct FieldProperty {
  KxString displayName;
  KxString name;  // in codes
  unsigned kind = kNoProperty;
  KxDbObjectId objectId;  // an attribute that has it in the place of its block reference
};

struct FieldProperties {
  KxString objectType;
  std::vector<FieldProperty> all;
};

// Some properties are written in ways that their values alone don't tell.
unsigned propertyValueKind(const KxString& name, unsigned kindOfValue, bool isPolyline3d = false);

// Empty when the object can't be asked.
FieldProperties fieldPropertiesOf(KxDbObjectId id);
// Those that every reference of a block will have.
FieldProperties fieldPropertiesOfReferences(KxDbObjectId block);

// Other names for a property, which fields may have from elsewhere.
KxString presentPropertyName(const KxString& name, KxDbObjectId object);
