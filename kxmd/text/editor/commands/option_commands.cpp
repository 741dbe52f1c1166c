/*
 * Flips one setting per command. Most live in the editor's options, automatic capitals in the
 * model and the display mode in the MTEXTFIXED variable. Where something else has to follow, the
 * command redraws, commits or updates the display first and notifies the observers last.
 */
#include "text/editor/commands/commands.h"

#include "access/variables.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"

void InplaceCommands::toggleRuler(InplaceSession& session, unsigned) {
  session.editor.options.hideRuler = !session.editor.options.hideRuler;
  session.redraw(true);
  session.notifyObservers(kRulerShownChanged);
}

void InplaceCommands::toggleAutoCaps(InplaceSession& session, unsigned) {
  session.model->autoCaps = !session.model->autoCaps;
  session.notifyObservers(kDisplayModeChanged);
}

void InplaceCommands::toggleOptionsRow(InplaceSession& session, unsigned) {
  session.editor.options.hideOptions = !session.editor.options.hideOptions;
  session.notifyObservers(kOptionsRowChanged);
}

void InplaceCommands::toggleSpelling(InplaceSession& session, unsigned) {
  session.editor.options.spellingDisabled = !session.editor.options.spellingDisabled;
  session.model->commitContents();
  session.notifyObservers(kSpellingChanged);
}

// Whether a text that can't be read in its place is shown elsewhere.
void InplaceCommands::toggleDisplayMode(InplaceSession& session, unsigned) {
  constexpr wchar_t kVariable[] = L"MTEXTFIXED";
  // 2 becomes 0 and every other value becomes 2. The display transform is updated after the
  // variable is written, and before observers hear of it.
  setIntegerVariable(kVariable, integerVariable(kVariable) == 2 ? 0 : 2);
  session.display.updateDisplayTransform();
  session.notifyObservers(kDisplayModeChanged);
}

// The two prompt options send no notification; their menu rows read the option whenever their
// state is asked.
void InplaceCommands::togglePromptSave(InplaceSession& session, unsigned) {
  session.editor.options.promptSave = !session.editor.options.promptSave;
}
void InplaceCommands::togglePromptTextStyle(InplaceSession& session, unsigned) {
  session.editor.options.promptTextStyle = !session.editor.options.promptTextStyle;
}
