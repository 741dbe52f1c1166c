#pragma once

#include "host/kxdb/fields/field_evaluators.h"

// A property of an object, as in Object(%<\_ObjId 12>%).Area, or of the block reference that shows the field:
// Object(?BlockRefId,1).Rotation.
FieldResult evaluateObjectProperty(std::wstring_view request, const EvaluatedField& asked);
