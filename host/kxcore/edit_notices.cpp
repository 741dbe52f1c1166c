/*
 * Writes a line to the machine's call log before a reference edit begins.
 */
#include "host/kxcore/edit_notices.h"

#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"

KXRX_DEFINE_ABSTRACT(KxEdReferenceEditNotices, KxRxObject)

void ReferenceEditNotices::beforeReferenceEdit() { Machine::current().calls.add(L"before reference edit"); }
