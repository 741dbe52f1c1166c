#pragma once

#include <memory>

#include "kxbase/array.h"
#include "kxbase/string.h"
#include "kxdb/object_id.h"

class KxDbDatabase;

// A drawing's file with what can be compared in its model space; null when it can't be read.
std::unique_ptr<KxDbDatabase> readComparisonDrawing(const KxString& path, KxArray<KxDbObjectId>& ids);

// Whether a file can be read, or written, under the name that the user gave. Says what is wrong. A name
// without a drive gets the current one.
bool validateDrawingPath(KxString& path, bool forOutput);

// Empty when the user chose none.
KxString browseForDrawingFile(const KxString& current);

// What a new drawing is called when the user left out its extension.
KxString withDrawingExtension(const KxString& path);
