/*
 * Applies paragraph formats to the selection: alignment, line spacing, and the attachment of the
 * whole text. The commands turn their id into a value by subtracting a base. Then they follow one
 * order: end a running format copy, push the undo entry, change the model, commit, and tell the
 * observers.
 */
#include "text/editor/commands.h"
#include "text/editor/seams.h"
#include "text/editor/session.h"

namespace {

void setSpacing(InplaceSession& session, const TextEditorLineSpacing& spacing) {
  TextEditor& model = *session.model;
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::LineSpacing);
  // The active end may lie before the anchor, so the two are sorted for the loop over the
  // paragraphs.
  const auto [first, last] = std::minmax(model.anchor().paragraph, model.active().paragraph);
  if (session.numbering)
    for (int p = first; p <= last; ++p) session.numbering->setLineSpacingAcrossLevel(p, spacing);
  model.activeSelectionBase()->setLineSpacing(spacing);
  model.commitContents();
  session.notifyObservers(kAlignmentChanged | kUndoChanged | kRedoChanged);
}

}  // namespace

void InplaceCommands::setAlignment(InplaceSession& session, unsigned id) {
  TextEditor& model = *session.model;
  const int alignment = static_cast<int>(id - 64522);
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::Alignment);
  model.activeSelectionBase()->setAlignment(alignment);
  model.commitContents();
  session.notifyObservers(kAlignmentChanged | kUndoChanged | kRedoChanged);
}

void InplaceCommands::setAttachment(InplaceSession& session, unsigned id) {
  const int attachment = static_cast<int>(id - 64527);
  KxDbMText& text = *session.model->mtext();
  // Leaves before the undo entry is pushed, so choosing the present attachment again adds no step
  // to undo.
  if (attachment == text.attachment()) return;
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::Alignment);
  text.setAttachmentMovingLocation(attachment);
  session.model->commitContents();
  session.notifyObservers(kAlignmentChanged | kUndoChanged | kRedoChanged);
}

void InplaceCommands::setLineSpacing(InplaceSession& session, unsigned id) {
  constexpr int kMultiple = 3;
  // Steps of a half: id 64537 gives 1.0 and 64538 gives 1.5.
  setSpacing(session, {kMultiple, (id - 64535) * 0.5});
}
void InplaceCommands::clearLineSpacing(InplaceSession& session, unsigned) {
  // Kind 0 goes with the text height as its value, where a multiple has a factor.
  setSpacing(session, {0, session.model->mtext()->textHeight()});
}
