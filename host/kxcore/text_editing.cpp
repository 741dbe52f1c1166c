/*
 * Passes requests to edit a text on to the registered text editor, and merely records requests for
 * help with typing.
 */
#include "kxcore/text_editing.h"

#include "host/host.h"
#include "host/kxcore/system.h"
#include "kxcore/text_editor.h"
#include "kxcore/text_entry.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"

int kxedEditMTextInteractive(KxDbMText* text, bool, bool commitsEmpty) {
  CVrTextEditor* editor = Host::current().system.textEditor();
  // Without an editor the answer is 0, the same as for an edit that wasn't completed.
  return editor && editor->editMText(text, commitsEmpty, false, false) == kTextEdited;
}

void kxedAssistTextEntry(int kind) { Machine::current().calls.add(L"kxedAssistTextEntry", L"%d", kind); }
