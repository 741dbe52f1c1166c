#pragma once

#include "kxdb/field.h"

// A field of its own, with its value, from the code of a copied one. Numbers of objects in the code count
// only where they come from this process, and name something in the drawing.
KxDbObjectPointer<KxDbField> makePastedField(const KxString& code, bool mayNameObjects);
