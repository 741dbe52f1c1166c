#include "text/editor/commands/commands.h"
#include "text/editor/session.h"
#include "text/editor/stacks.h"

void InplaceCommands::toggleStack(InplaceSession& session, unsigned) { ::toggleStack(session); }

// Of the stack whose mark was clicked, which is there only while one is selected.
void InplaceCommands::setStackKind(InplaceSession& session, unsigned id) {
  TextEditorStack* stack = selectedStack(session);
  if (!stack) return;
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::Stack);
  stack->setSeparator(id == TextCommand::StackDiagonally ? L'#' : L'/');
  session.model->commitContents();
}
