/*
 * Carries out the list commands of the menus. Most go through changeLists, which wraps a change in
 * one undo step, keeps the selection, commits and tells the observers; those for a clicked mark
 * reach it through changeMarkedParagraph, which finds the paragraph first. Switching numbering as
 * a whole or automatic lists works on the options and follows its own path.
 */
#include "text/editor/commands/commands.h"

#include "access/local_message.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/questions.h"
#include "text/editor/session.h"
#include "text/model/selection_offsets_guard.h"
#include "text/view/icon_mark.h"
#include "text/view/inplace_transient.h"

namespace {

// A change of lists that keeps the selection at its characters.
template <typename Change>
void changeLists(InplaceSession& session, Change apply) {
  if (!session.numbering) return;
  endFormatCopy(session);
  // Pushed before apply runs, so the step precedes the change it has to take back.
  session.undoStack->push(InplaceUndo::List);
  {
    // The inner block ends the guard's life after the commit but before the observers are told, so
    // they don't run while it is still active.
    const SelectionOffsetsGuard guard(*session.model);
    apply(*session.numbering);
    session.model->commitContents();
  }
  session.notifyObservers(kListChanged | kUndoChanged | kRedoChanged);
}

// The same for the paragraph whose mark was clicked.
template <typename Change>
void changeMarkedParagraph(InplaceSession& session, Change apply) {
  const auto* mark = session.transient->find<InplaceAutoNumberControl>(InplaceSlot::AutoNumberControl);
  // The mark may name a paragraph that is gone; then nothing happens and no undo step is made.
  if (!mark || !session.model->paragraphAt(mark->paragraph)) return;
  // Copied so that the change doesn't lean on the mark, which stopAutolists hides midway.
  const int paragraph = mark->paragraph;
  changeLists(session, [&](TextEditorNumbering& lists) { apply(lists, paragraph); });
}

}  // namespace

void InplaceCommands::setListType(InplaceSession& session, unsigned id) {
  // Indexed by the distance from NoList: distance 3 gives type 2, numbers. The five commands must
  // therefore stay consecutive and in this order, and a distance above 4 would read past the
  // array.
  constexpr unsigned kTypes[] = {0, 3, 4, 2, 1};  // none, letters, capitals, numbers, bullets
  changeLists(session,
              [&](TextEditorNumbering& lists) { lists.setListType(kTypes[id - TextCommand::NoList]); });
}
void InplaceCommands::restartNumbering(InplaceSession& session, unsigned) {
  changeLists(session, [](TextEditorNumbering& lists) { lists.restartNumbering(); });
}
void InplaceCommands::continueNumbering(InplaceSession& session, unsigned) {
  changeLists(session, [](TextEditorNumbering& lists) { lists.continueNumbering(); });
}

void InplaceCommands::toggleAutolist(InplaceSession& session, unsigned) {
  if (!session.numbering) return;
  session.undoStack->push(InplaceUndo::List);
  session.editor.options.autolistDisabled = !session.editor.options.autolistDisabled;
}

void InplaceCommands::toggleNumbering(InplaceSession& session, unsigned) {
  if (!session.numbering) return;
  TextEditor& model = *session.model;
  InplaceOptions& options = session.editor.options;
  // An empty text has no lists to lose or gain, so the question is skipped. A refusal returns
  // before the undo step and before the option changes.
  const bool isEmpty = model.startLocation() == model.lastParagraphEnd();
  if (options.promptNumbering && !isEmpty &&
      !isConfirmed(session,
                   {messageText(33034, L"Multiline Text - Bullets and Lists"),
                    messageText(33035,
                                L"If you turn Bullets and Lists on or off, it will affect the entire text "
                                L"object, not just the selection. What do you want to do?"),
                    messageText(33036, L"Always turn Bullets and Lists on or off")},
                   options.promptNumbering))
    return;
  session.undoStack->push(InplaceUndo::List);
  options.numberingDisabled = !options.numberingDisabled;
  // The option is already flipped here, so true means lists were just turned off. Either branch
  // works on the whole text, and the caret then goes to the start of the first paragraph instead
  // of the selection being kept.
  if (options.numberingDisabled)
    session.numbering->clearAllLists();
  else
    session.numbering->detectAllLists(LabelSeparator::AnyBlank);
  model.setCaret(model.paragraphStartLocation(0));
  model.commitContents();
  session.refreshAfterChange(true);
}

void InplaceCommands::removeLabel(InplaceSession& session, unsigned) {
  changeMarkedParagraph(session, [&](TextEditorNumbering& lists, int paragraph) {
    // changeMarkedParagraph has made sure that the paragraph exists, but not that it is in a list.
    if (!session.model->paragraphAt(paragraph)->listState.isInList()) return;
    lists.unlinkParagraph(paragraph, LabelCharacters::Keep);
    lists.undoAutoList(paragraph);
  });
}

void InplaceCommands::stopAutolists(InplaceSession& session, unsigned) {
  changeMarkedParagraph(session, [&](TextEditorNumbering& lists, int paragraph) {
    lists.unlinkParagraph(paragraph, LabelCharacters::Keep);
    session.hideAutoNumberControl();
    // Besides releasing this paragraph, the command switches off automatic lists for the editor;
    // allowAutolists switches them on again.
    session.editor.options.autolistDisabled = true;
  });
}

void InplaceCommands::restoreLabel(InplaceSession& session, unsigned) {
  changeMarkedParagraph(session, [](TextEditorNumbering& lists, int paragraph) {
    lists.detectListAt(paragraph);
    lists.exchangeRememberedFormat(paragraph);
  });
}

void InplaceCommands::allowAutolists(InplaceSession& session, unsigned) {
  changeMarkedParagraph(session, [&](TextEditorNumbering& lists, int paragraph) {
    lists.detectListAt(paragraph);
    session.editor.options.autolistDisabled = false;
  });
}
