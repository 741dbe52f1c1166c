#pragma once

#include <memory>

#include "kxdb/database.h"

// Blocks that are made of other drawings.

// None when the file can't be read.
std::unique_ptr<KxDbDatabase> readDrawingFile(const KxString& path);

// A null id when there can't be one. The copied references of dynamic blocks follow those of the target,
// where the source comes from another drawing or has their blocks under the same names.
KxDbObjectId makeBlockFromDrawing(KxDbDatabase& target, KxDbDatabase& source, const KxString& name,
                                  bool fromOtherDrawing);

// The name that a block made of the file gets.
KxString blockNameOfFile(const KxString& path);
