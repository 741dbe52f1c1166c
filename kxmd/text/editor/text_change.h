#pragma once

#include "text/editor/session.h"
#include "text/editor/undo_scope.h"

// Changes the text as one step, and shows it when all is done.
template <typename Change>
void changeText(InplaceSession& session, InplaceUndo action, InplaceUndoScope::Keeps keeps, Change apply) {
  endFormatCopy(session);
  session.undoStack->push(action);
  const InplaceUndoScope scope(session, keeps, true);
  apply();
  session.model->commitContents();
}
