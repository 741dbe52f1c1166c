#include "text/editor/inplace_editor.h"
#include "text/editor/input/keyboard.h"
#include "text/editor/session.h"
#include "text/model/lists/typed_label.h"
#include "text/view/icon_mark.h"
#include "text/view/inplace_transient.h"

// Lists that are made of labels while these are typed.

void InplaceKeyboard::autoListAfterSeparator() {
  const InplaceOptions& options = session_.editor.options;
  TextEditor& model = *session_.model;
  const int paragraph = model.anchor().paragraph;
  if (!session_.numbering || options.numberingDisabled || options.autolistDisabled) return;
  if (model.paragraphAt(paragraph)->listState.isInList()) return takeOverTypedLabel();
  const std::optional<TypedLabel> label = detectAutoList(model.anchor());
  if (!label || label->isSignOfValue()) return;
  const std::optional<int> before = session_.numbering->itemBeforeTypedLabel(paragraph, label->state);
  if (!before) return;

  session_.undoStack->push(InplaceUndo::List);
  model.setSelectionRange(TextEditorLocation(model, paragraph), label->end);
  model.deleteSelection();
  session_.numbering->putBehind(*before, paragraph, label->state);
  model.paragraphAt(paragraph)->listState.isMarkWanted = true;
  session_.numbering->applyListIndents(paragraph, ListIndents::IndentAndHang);
  if (auto* mark = session_.transient->find<InplaceAutoNumberControl>(InplaceSlot::AutoNumberControl))
    mark->show(paragraph);
  model.setCaret(model.paragraphStartLocation(paragraph));
  model.commitContents();
  model.typingState = InplaceSession::kMadeAutoList;
  session_.notifyObservers(kListChanged);
}

// Whoever types the number that the new item has already means that one. Another one that can follow the
// items above takes its place, and so does what surely begins a list, unless the item was there before. What
// follows a typed mark is text, as in "- 2. floor".
void InplaceKeyboard::takeOverTypedLabel() {
  TextEditor& model = *session_.model;
  const TextEditorLocation caret = model.anchor();
  const TextEditorFragment* behind = caret.getFragment();
  const ListNumberingState& item = caret.getParagraph()->listState;
  const bool isNewItem = !behind || behind->endsParagraph();
  if (isNewItem && item.isDividedOff && !item.isMarkWanted &&
      findSubNumberEnd(model, caret.paragraph) == caret)
    return leaveListForSubNumber();
  const std::optional<TypedLabel> label =
      isNewItem && !isBehindTypedMark_ ? detectAutoList(caret) : std::nullopt;
  if (!label || label->end != caret) return;
  const bool isRepeated = label->state.labelText() == item.labelText();
  const int before = session_.numbering->itemBeforeTypedLabel(caret.paragraph, label->state).value_or(-1);
  const bool beginsList = before < 0 && item.isDividedOff && label->surelyBeginsList();
  if (!isRepeated && before < 0 && !beginsList) return;

  session_.undoStack->push(InplaceUndo::List);
  model.setSelectionRange(model.paragraphStartLocation(caret.paragraph), caret);
  model.deleteSelection();
  caret.getParagraph()->listState.isMarkWanted = true;
  if (!isRepeated && beginsList)
    session_.numbering->putBehind(before, caret.paragraph, label->state);
  else if (!isRepeated)
    session_.numbering->putBehindAs(before, caret.paragraph, label->state);
  model.commitContents();
  model.typingState = InplaceSession::kMadeAutoList;
  if (!isRepeated) session_.notifyObservers(kListChanged);
}

// Nobody has asked for the mark that Enter has put in front of it.
void InplaceKeyboard::leaveListForSubNumber() {
  TextEditor& model = *session_.model;
  const int paragraph = model.anchor().paragraph;
  session_.undoStack->push(InplaceUndo::List);
  session_.numbering->unlinkParagraph(paragraph, LabelCharacters::Remove);
  model.paragraphAt(paragraph)->resetFormat();
  model.commitContents();
  model.typingState = InplaceSession::kMadeAutoList;
  session_.notifyObservers(kListChanged);
}
