#pragma once

#include "host/kxdb/fields/field_evaluators.h"

// Answers for a property of a sheet set: of the one that the request names, as in
// Database("C:\house.dst").SheetSet("house").Component("a1").Title, or with Sheet.Title, Subset.Name and
// SheetSet.Name of the one that the drawing belongs to.
FieldResult evaluateSheetSetField(std::wstring_view request, const EvaluatedField& asked);
