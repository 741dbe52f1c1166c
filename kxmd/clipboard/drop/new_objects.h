#pragma once

#include <memory>

#include "kxdb/entity.h"

// Puts a dropped object into the current space. A reference is taken apart there, and the block that was only
// made for it goes with it; one that can't be stays with its block. The attributes of the last reference
// among its parts can be asked for.
void appendAndExplode(std::unique_ptr<KxDbEntity> entity, KxDbObjectId madeBlock, bool asksAttributes);

// The same for a reference that stays, with its texts.
void appendReference(std::unique_ptr<KxDbEntity> reference);
