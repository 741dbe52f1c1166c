#pragma once

#include <memory>

#include "kxbase/string.h"
#include "maintenance/comparison/compared_sets.h"

class KxDbDatabase;

// A drawing's file with what can be compared in its model space; null when it can't be read.
std::unique_ptr<KxDbDatabase> readComparisonDrawing(const KxString& path, ComparedObjects& objects);

// Whether a file can be read, or written, under the name that the user gave. Says what is wrong. A name
// without a drive gets the current one.
bool validateDrawingPath(KxString& path, bool forOutput);

// Empty when the user chose none.
KxString browseForDrawingFile(const KxString& current, bool forOutput);

// What a new drawing is called when the user left out its extension.
KxString withDrawingExtension(const KxString& path);
