#pragma once

#include <memory>

#include "kxdb/database.h"

// Blocks that are made of drawing files.

// None when the file can't be read.
std::unique_ptr<KxDbDatabase> readDrawingFile(const KxString& path);

// A null id when there can't be one. The copied references of dynamic blocks follow those of the target,
// where the file comes from another drawing or has their blocks under the same names.
KxDbObjectId makeBlockFromDrawingFile(KxDbDatabase& target, const KxString& path, const KxString& name,
                                      bool fromOtherDrawing);

// The name that a block made of the file gets.
KxString blockNameOfFile(const KxString& path);
