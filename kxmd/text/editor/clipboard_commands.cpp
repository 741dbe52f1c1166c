/*
 * Carries out select all, copy, cut and paste on the model of a session. Cut and paste push their
 * undo entry before they change the text and commit the contents after it. Cut does so only once
 * the clipboard has taken the text, so a failed copy loses nothing.
 */
#include "text/editor/commands.h"
#include "text/editor/seams.h"
#include "text/editor/session.h"
#include "text/editor/typed_codes.h"
#include "text/editor/undo_scope.h"
#include "text/model/pasted_text.h"

void InplaceCommands::selectAll(InplaceSession& session, unsigned) {
  TextEditor& model = *session.model;
  model.setSelectionRange(model.paragraphStartLocation(0), model.lastParagraphEnd(),
                          SelectionNotice::RefreshAndSyncAttributes);
  model.typingState = 1;
  session.notifyObservers(kEverythingChanged);
}

void InplaceCommands::copy(InplaceSession& session, unsigned) {
  session.model->copyToClipboard(session.drawingView);
}

void InplaceCommands::cut(InplaceSession& session, unsigned) {
  TextEditor& model = *session.model;
  if (!model.copyToClipboard(session.drawingView)) return;
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::Cut);
  // Lists are unlinked while the selection still exists; after deleteSelection there would be no
  // paragraphs to find.
  if (session.numbering) session.numbering->unlinkSelectedParagraphs(false);
  model.deleteSelection();
  // refoldNumericCode works on the text that the deletion has joined, and needs this scope, so it
  // stands between the two and before the commit.
  InplaceUndoScope scope(session, InplaceUndoScope::FromStart, true);
  refoldNumericCode(session, scope);
  model.commitContents();
}

void InplaceCommands::paste(InplaceSession& session, unsigned) {
  TextEditor& model = *session.model;
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::Paste);
  const PasteMode mode =
      session.kind == InplaceSession::SingleLine ? PasteMode::SingleLine : PasteMode::Everything;
  if (!model.pasteFromClipboard(session.drawingView, mode, session.kind == InplaceSession::Dimension))
    return session.undoStack->takeBack();
  model.commitContents();
  session.notifyObservers(kEverythingChanged);
}
