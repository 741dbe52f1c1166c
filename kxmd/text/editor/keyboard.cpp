/*
 * Ends the edit on Ctrl+Enter, leaves other keys to the caller after noting them as the exit key,
 * and puts typed text in place of the selection.
 */
#include "text/editor/keyboard.h"

#include "kxcore/input_state.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"
#include "text/editor/undo_scope.h"
#include "win/keys.h"

bool InplaceKeyboard::onKeyDown(int key) {
  session_.editor.setExitKey(key);
  if (key != VK_RETURN || !vredIsPressCtrl()) return false;
  session_.finishEdit(0, true, true);
  return true;
}

void InplaceKeyboard::insertText(const KxString& text, bool isSymbol) { insertTextAtCaret(text, isSymbol); }

void InplaceKeyboard::insertTextAtCaret(const KxString& text, bool) {
  // Comes before the selection is deleted, so that the deletion belongs to the same step.
  session_.undoStack->push(InplaceUndo::Typing);
  session_.model->deleteSelection();
  {
    const InplaceUndoScope scope(session_, InplaceUndoScope::FromEnd);
    session_.model->cursor().insertText(text);
    session_.model->commitContents();
  }
}
