#include "text/editor/commands/commands.h"
#include "text/editor/session.h"
#include "text/editor/stacks.h"

void InplaceCommands::toggleStack(InplaceSession& session, unsigned) { ::toggleStack(session); }

// Of the stack whose mark was clicked, which is there only while one is selected.
void InplaceCommands::setStackKind(InplaceSession& session, unsigned id) {
  constexpr unsigned kDiagonal = 65051;
  TextEditorStack* stack = selectedStack(session);
  if (!stack) return;
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::Stack);
  stack->setSeparator(id == kDiagonal ? L'#' : L'/');
  session.model->commitContents();
}
