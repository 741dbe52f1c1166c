#pragma once

#include "kxbase/array.h"
#include "kxdb/block_reference.h"

// The block that the reference was placed as: for a dynamic one not the shape that it has taken.
KxDbObjectId definitionOf(const KxDbBlockReference& reference);
// What the block shows: itself, or the model space of the drawing that it stands for. Null when that can't be
// read.
KxDbObjectId contentsOf(const KxDbBlockTableRecord& block);

KxDbObjectId blockOf(KxDbObjectId reference);
KxDbObjectId contentsOfReference(KxDbObjectId reference);

enum class Collected { All = 0, AttributeDefinitions = 1 };
// Adds the objects of a reference's block.
void collectBlockObjects(KxDbObjectId reference, KxArray<KxDbObjectId>& workingSet,
                         bool showAttributeDefinitions, Collected mode);
