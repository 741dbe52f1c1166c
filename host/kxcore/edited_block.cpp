/*
 * Tells which block counts as open in a block editor, read from the host's EditedBlock part.
 */
#include "host/kxcore/edited_block.h"

#include "host/host.h"

KxDbObjectId kxedEditedBlock() { return Host::current().part<EditedBlock>().id; }
