/*
 * Runs each paste command as a fresh CPasteClipboardCommand on the working drawing, with its own
 * PasteAs mode; without a drawing nothing happens.
 */
#include "clipboard/paste/paste_commands.h"

#include "access/working_drawing.h"
#include "clipboard/paste/paste_clipboard_command.h"

namespace {

void paste(PasteAs kind) {
  if (KxDbDatabase* drawing = workingDrawing()) CPasteClipboardCommand(*drawing).run(kind);
}

}  // namespace

void cmdPasteclip() { paste(PasteAs::Objects); }
void cmdPasteblock() { paste(PasteAs::Block); }
void cmdPasteorig() { paste(PasteAs::Original); }
void cmdPastespec() { paste(PasteAs::Chosen); }
