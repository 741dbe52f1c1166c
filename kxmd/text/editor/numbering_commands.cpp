/*
 * Runs the list commands of an edit on its numbering object. The commands that alter lists pass
 * through changeLists, which ends a running format copy, pushes one undo entry, applies the
 * change, commits the contents and then tells the observers. toggleAutolist stands apart: it flips
 * an option and touches no text.
 */
#include "text/editor/commands.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/seams.h"
#include "text/editor/session.h"
#include "text/model/selection_offsets_guard.h"

namespace {

// A change of lists that keeps the selection at its characters.
template <typename Change>
void changeLists(InplaceSession& session, Change apply) {
  if (!session.numbering) return;
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::List);
  {
    // The inner block ends the guard before the observers are told, so they meet the selection as
    // the guard leaves it.
    const SelectionOffsetsGuard guard(*session.model);
    apply(*session.numbering);
    session.model->commitContents();
  }
  session.notifyObservers(kListChanged | kUndoChanged | kRedoChanged);
}

}  // namespace

void InplaceCommands::setListType(InplaceSession& session, unsigned id) {
  constexpr unsigned kTypes[] = {0, 3, 4, 2, 1};  // none, letters, capitals, numbers, bullets
  // The id must lie in 64551 to 64555, as it indexes the table directly: 64553 gives index 2,
  // hence type 4, capitals.
  changeLists(session, [&](TextEditorNumbering& lists) { lists.setListType(kTypes[id - 64551]); });
}
void InplaceCommands::restartNumbering(InplaceSession& session, unsigned) {
  changeLists(session, [](TextEditorNumbering& lists) { lists.restartNumbering(); });
}
void InplaceCommands::continueNumbering(InplaceSession& session, unsigned) {
  changeLists(session, [](TextEditorNumbering& lists) { lists.continueNumbering(); });
}

void InplaceCommands::toggleAutolist(InplaceSession& session, unsigned) {
  session.undoStack->push(InplaceUndo::List);
  session.editor.options.autolistDisabled = !session.editor.options.autolistDisabled;
}
