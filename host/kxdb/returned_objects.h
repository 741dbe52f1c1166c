#pragma once

class KxDbObject;

// An object that was erased and comes back, open for writing, may lie on a layer, show a block or belong to a
// group that has been purged since. These come back too; where another one has got the name meanwhile, that
// one is used.
void bringBackUsed(KxDbObject& returned);
