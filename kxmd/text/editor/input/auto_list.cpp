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
  if (model.paragraphAt(paragraph)->listState.isInList()) return takeOverRepeatedLabel();
  const std::optional<TypedLabel> label = detectAutoList(model.anchor());
  const auto before =
      label ? session_.numbering->itemBeforeTypedLabel(paragraph, label->state) : std::nullopt;
  if (!before) return;

  session_.undoStack->push(InplaceUndo::List);
  model.setSelectionRange(TextEditorLocation(model, paragraph), label->end);
  model.deleteSelection();
  session_.numbering->putBehind(*before, paragraph, label->state);
  session_.numbering->applyListIndents(paragraph, ListIndents::IndentAndHang);
  if (auto* mark = session_.transient->find<InplaceAutoNumberControl>(InplaceSlot::AutoNumberControl))
    mark->show(paragraph);
  model.setCaret(model.paragraphStartLocation(paragraph));
  model.commitContents();
  model.typingState = InplaceSession::kMadeAutoList;
  session_.notifyObservers(kListChanged);
}

// Whoever types the number that the new item has already means that one.
void InplaceKeyboard::takeOverRepeatedLabel() {
  TextEditor& model = *session_.model;
  const TextEditorLocation caret = model.anchor();
  const TextEditorFragment* behind = caret.getFragment();
  const bool isNewItem = !behind || behind->endsParagraph();
  if (!isNewItem || session_.numbering->repeatedLabelEnd(caret.paragraph) != caret) return;
  session_.undoStack->push(InplaceUndo::List);
  session_.numbering->removeRepeatedLabel(caret.paragraph);
  model.commitContents();
  model.typingState = InplaceSession::kMadeAutoList;
}
