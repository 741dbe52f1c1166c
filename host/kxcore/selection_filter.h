#pragma once

#include "kxbase/resbuf.h"
#include "kxdb/entity.h"

// Whether an entity fits a chain of conditions: its type (0 or 5020) and its layer (8), several names
// separated by commas. All must hold, save between "<or" and "or>", "<not" and "not>" and their like (-4).
bool fitsFilter(const KxDbEntity& entity, const KxResBuf* filter);
