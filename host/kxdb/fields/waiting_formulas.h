#pragma once

#include <set>

#include "kxdb/object_id.h"

using FormulaFields = std::set<KxDbObjectId>;

// Those of some formulas without a result that would have one if there were numbers in the empty cells that
// they count, themselves or through one another.
FormulaFields waitingForNumbers(const FormulaFields& withoutResult);
