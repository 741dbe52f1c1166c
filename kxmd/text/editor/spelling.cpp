/*
 * Connects the spelling commands of an edit with the error words among its drawables and with the
 * host's spell checker. The functions reach the words through errorWordsOf and do nothing where it
 * gives null, so they can be called at any stage of an edit.
 */
#include "text/editor/spelling.h"

#include "access/named_service.h"
#include "kxcore/spell_checker.h"
#include "text/editor/commands/commands.h"
#include "text/editor/foreign_paragraphs.h"
#include "text/editor/session.h"
#include "text/view/error_words.h"
#include "text/view/inplace_transient.h"

CVrSpellChecker* spellChecker() { return namedService<CVrSpellChecker>(kSpellCheckerName); }

InplaceErrorWords* errorWordsOf(const InplaceSession* session) {
  // The transient is missing while the edit is set up, which counts as having no error words.
  return session && session->transient ? session->transient->find<InplaceErrorWords>(InplaceSlot::ErrorWords)
                                       : nullptr;
}

void checkSpellingAroundCaret(InplaceSession& session) {
  if (InplaceErrorWords* words = errorWordsOf(&session)) words->checkAroundCaret();
}

void checkAllSpelling(InplaceSession& session) {
  if (InplaceErrorWords* words = errorWordsOf(&session)) words->checkAll();
}

void InplaceCommands::replaceWord(InplaceSession& session, unsigned id) {
  const InplaceErrorWords* words = errorWordsOf(&session);
  // The command's distance from FirstSuggestion is the index of the suggestion: FirstSuggestion +
  // 2 asks for index 2.
  const KxString* suggestion =
      words ? words->suggestion(static_cast<int>(id - TextCommand::FirstSuggestion)) : nullptr;
  if (!suggestion) return;
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::Paste);
  replaceRange(session, words->currentWord().start, words->currentWord().end, suggestion->view());
}

void InplaceCommands::addWordToDictionary(InplaceSession& session, unsigned) {
  if (InplaceErrorWords* words = errorWordsOf(&session)) words->addToDictionary();
}

void InplaceCommands::ignoreWord(InplaceSession& session, unsigned) {
  if (InplaceErrorWords* words = errorWordsOf(&session)) words->ignoreAll();
}

void InplaceCommands::showSpellingOptions(InplaceSession& session, unsigned id) {
  CVrSpellChecker* checker = spellChecker();
  if (!checker) return;
  const InplaceDialogScope dialog(session);
  checker->showOptions(id == TextCommand::EditSpellingSettings);
  // The options can change what counts as an error, so the whole text is checked again, however
  // the dialog was left.
  checkAllSpelling(session);
  session.redraw(false);
}
