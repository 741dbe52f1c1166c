#include "text/editor/session.h"

#include "kxcore/main_frame.h"
#include "text/editor/inplace_editor.h"
#include "text/view/inplace_transient.h"
#include "text/view/input_session.h"

InplaceSession::InplaceSession(KxEdInplaceTextEditor& controller, Kind sessionKind)
    : editor(controller), kind(sessionKind), drawingView(kdsw_kstxDocWnd()) {
  editor.session_ = this;
  editor.exitCode_ = 0;
  editor.options.loadPromptOptions();
}

InplaceSession::~InplaceSession() {
  updateSuspended = true;
  endInputSession();
  transient.reset();
  editor.options.savePromptOptions();
  editor.screenOffset_ = {};
  editor.backgroundColor_.reset();
  editor.session_ = nullptr;
}

bool InplaceSession::isNumberingDisabled() { return editor.options.numberingDisabled; }

void InplaceSession::expandDimensionText(KxString&, KxArray<KxDbField*>&, bool) {}

void InplaceSession::snapshotListStates() {
  if (!numbering || model->paragraphCount() == 0) return;
  numbering->headStates.clear();
  numbering->tailStates.clear();
  for (int i = 0; i < model->paragraphCount(); ++i)
    (i <= model->anchor().paragraph ? numbering->headStates : numbering->tailStates)
        .push_back(model->paragraphAt(i)->listState);
}

void InplaceSession::refreshAfterChange(bool syncAttributes) {
  if (updateSuspended) return;
  model->columns().updateActiveColumn();
  redraw(true);
  if (syncAttributes) model->cursor().syncInsertionAttributes();
  notifyObservers(kEverythingChanged);
  display.followCaret();
}

void InplaceSession::updateBackground(KxGiWorldDraw*, KxGiContext*) {}

void InplaceSession::redraw(bool showCaret) {
  if (!transient) return;
  if (showCaret) transient->isCaretShown = true;
  transient->refresh();
}

void InplaceSession::unlinkParagraph(int paragraph, bool removeLabel) {
  if (numbering)
    numbering->unlinkParagraph(paragraph, removeLabel ? LabelCharacters::Remove : LabelCharacters::Keep);
}

unsigned InplaceSession::exitCode() { return editor.exitCode(); }

void InplaceSession::finishEdit(unsigned code, bool commit, bool) {
  endPendingInput();
  if (commit) model->commit();
  modified = commit;
  editor.exitCode_ = code;
  if (modified) editor.options.saveEditorOptions();
  if (inputSession) PostMessageW(drawingView, kEndInputMessage, 0, 0);
}

void InplaceSession::endInputSession() {
  endPendingInput();
  inputSession.reset();
}

void InplaceSession::endPendingInput() { mouse.endMouseOperation(); }

bool InplaceSession::consumePendingKey() { return false; }
