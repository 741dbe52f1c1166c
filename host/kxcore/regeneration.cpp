#include "kxcore/regeneration.h"

#include "platform/machine/machine.h"

void kxedFlushDisplay() { Machine::current().calls.add(L"flush display"); }

void kxedPostRegen(const KxArray<KxDbObjectId>& blocks) {
  Machine::current().calls.add(text::format(L"regenerate %d blocks", blocks.length()));
}
