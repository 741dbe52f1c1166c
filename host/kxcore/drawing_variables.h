#pragma once

#include <optional>

#include "host/kxcore/variables.h"

class KxDbDatabase;

// System variables that are kept in a drawing, also as its own changes to the current dimension style.
// Neither answers anything for a name that isn't one of them.
std::optional<Variables::Value> drawingVariable(const KxDbDatabase& database, std::wstring_view name);
std::vector<std::wstring> drawingVariableNames();
std::optional<bool> setDrawingVariable(KxDbDatabase& database, std::wstring_view name,
                                       const Variables::Value& value);

// Tells the user when a layer can't be, or is off.
bool makeCurrent(KxDbDatabase& database, KxDbObjectId layer);
void tellOfHiddenCurrentLayer(const KxDbDatabase& database);
