#include "kxcore/text_editing.h"

#include "host/host.h"
#include "kxcore/text_editor.h"

int kxedEditMTextInteractive(KxDbMText* text, bool, bool commitsEmpty) {
  CVrTextEditor* editor = Host::current().system.textEditor();
  return editor && editor->editMText(text, commitsEmpty, false, false) == kTextEdited;
}
