#pragma once

#include "host/kxdb/fields/field_evaluators.h"

// What a drawing, its file, its layout and the session know by a name: a document property, a system
// variable, or a link with the text that it shows.
FieldResult evaluateVariable(std::wstring_view request, const EvaluatedField& asked);
