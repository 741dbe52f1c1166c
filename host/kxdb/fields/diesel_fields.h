#pragma once

#include "host/kxdb/fields/field_evaluators.h"

// A text in which $(TEXTSIZE) is the value of a variable and $(TEXTSIZE + 2) a sum. What can't be read so
// stays as it is.
FieldResult evaluateDiesel(std::wstring_view request, const EvaluatedField& asked);
