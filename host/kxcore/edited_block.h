#pragma once

#include "kxcore/edited_block.h"

// This host has no editor for blocks: which one would be open there is set here.
struct EditedBlock {
  KxDbObjectId id;
};
