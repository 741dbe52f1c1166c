#pragma once

#include <optional>
#include <vector>

#include "kxdb/block_reference.h"

// Where the user wants a block, and what its attributes are to say there.
struct ReferencePlace {
  KxGePoint3d position;                         // in his own coordinates
  std::vector<std::optional<KxString>> values;  // none, or too few, for what the definitions propose
};

// None when he gives up. The block may still be in another drawing.
std::optional<ReferencePlace> askReferencePlace(KxDbObjectId block);

// Draws a reference to the block on the plane on which the user draws.
KxDbObjectPointer<KxDbBlockReference> drawReference(KxDbObjectId block, const ReferencePlace& place);
