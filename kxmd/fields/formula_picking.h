#pragma once

#include <optional>

#include "kxbase/string.h"
#include "kxdb/object_id.h"

// What the user picked for a formula, as it reads there, and the table in which it lies.
struct PickedReference {
  KxString text;
  KxDbObjectId table;
};

// A cell, or a function of a range of cells. The table of the formula itself isn't named. None when the user
// cancels.
std::optional<PickedReference> pickFormulaCell(KxDbObjectId ownTable);
std::optional<PickedReference> pickFormulaRange(const wchar_t* function, KxDbObjectId ownTable);
