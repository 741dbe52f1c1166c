#pragma once

#include <optional>

#include "kxbase/string.h"

// What stands in the code of a field for sheet sets.
struct SheetRequest {
  KxString text;  // what the evaluator is asked for
  bool hasLink;   // the field leads to the sheet or view
};
SheetRequest sheetRequestIn(const KxString& code);

// A component of a sheet set, or the set itself, named by its file.
struct SheetPath {
  KxString file;
  KxString componentId;  // empty for the set
  KxString property;
};
// None for a request that names no file.
std::optional<SheetPath> sheetPathIn(const KxString& request);
KxString sheetPathText(const SheetPath& path, const KxString& sheetSetId);
