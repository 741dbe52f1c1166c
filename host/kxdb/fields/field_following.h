#pragma once

#include "kxdb/field.h"

// Lines of text, dimensions and leaders keep a copy of how their text reads. Writes it anew, and has the
// object open for that. eNotThatKindOfClass for an object without such a text.
Kstx::ErrorStatus copyFieldValues(KxDbObject& text);

// The same for an object that anybody may have open. The rows of a table grow until its texts fit.
void followFields(KxDbObject& holder);

// To be called after a field has changed: what shows it follows.
void followField(const KxDbField& changed);
