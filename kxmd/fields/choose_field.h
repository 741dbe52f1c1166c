#pragma once

#include "kxdb/field.h"

// For what the user edits when he asks for a field.
struct FieldPlace {
  KxDbObjectId table;      // whose cell it is
  bool isInBlock = false;  // the text belongs to the block that is edited
};

// Lets the user choose a new field, or change one. The answer belongs to the working drawing and is open for
// writing; empty when he cancels or leaves everything as it is, and when the present field can't be read as a
// whole.
KxDbObjectPointer<KxDbField> chooseField(const KxDbField* present, const FieldPlace& place);
