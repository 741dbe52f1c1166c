/*
 * Records each request to redraw or regenerate in the machine's call log; only the kxedPostRegen
 * that takes a kind also refreshes a view.
 */
#include "kxcore/regeneration.h"

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/view/drawing_view.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"

void kxedFlushDisplay() { Machine::current().calls.add(L"flush display"); }

void kxedPostRegen(const KxArray<KxDbObjectId>& blocks) {
  Machine::current().calls.add(text::format(L"regenerate %d blocks", blocks.length()));
}

void kxedPostRegen(int kind, const KxArray<KxDbObjectId>& ids) {
  Machine::current().calls.add(L"regenerate", L"%d, %d objects", kind, ids.length());
  // Refreshes the whole view of the current document, whatever ids holds. Without a current
  // document the call is only logged.
  if (Document* document = Host::current().documents.current()) document->view.refreshView(true);
}

void kxedRedraw(KxDbObjectId entity, int mode) {
  Machine::current().calls.add(L"kxedRedraw", L"%x, %d", entity.handle(), mode);
}
