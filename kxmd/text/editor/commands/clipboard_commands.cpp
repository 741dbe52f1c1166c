#include "text/editor/clipboard.h"
#include "text/editor/commands/commands.h"
#include "text/editor/input/typed_codes.h"
#include "text/editor/session.h"
#include "text/editor/text_lines.h"
#include "text/editor/undo_scope.h"

void InplaceCommands::selectAll(InplaceSession& session, unsigned) {
  TextEditor& model = *session.model;
  session.undoStack->endRun();
  model.setSelectionRange(model.paragraphStartLocation(0), model.lastParagraphEnd(),
                          SelectionNotice::RefreshAndSyncAttributes);
  model.typingState = 1;
  session.notifyObservers(kEverythingChanged);
}

void InplaceCommands::copy(InplaceSession& session, unsigned) { copySelection(session); }

void InplaceCommands::cut(InplaceSession& session, unsigned) {
  TextEditor& model = *session.model;
  if (!copySelection(session)) return;
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::Cut);
  if (session.numbering) session.numbering->unlinkSelectedParagraphs(false);
  model.deleteSelection();
  InplaceUndoScope scope(session, InplaceUndoScope::FromStart, true);
  refoldNumericCode(session, scope);
  model.commitContents();
}

void InplaceCommands::paste(InplaceSession& session, unsigned) {
  const bool isEntry = session.lines && session.lines->isTextEntry;
  pasteText(session, session.isMultilineKind() ? PasteMode::Everything
                     : isEntry                 ? PasteMode::SingleLineEntry
                                               : PasteMode::SingleLine);
}

void InplaceCommands::pasteWithoutFormat(InplaceSession& session, unsigned id) {
  constexpr PasteMode kModes[] = {PasteMode::WithoutCharacterFormat, PasteMode::WithoutParagraphFormat,
                                  PasteMode::WithoutFormat};
  pasteText(session, kModes[id - TextCommand::PasteWithoutCharacterFormat]);
}
