#include "access/extras.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/input/keyboard.h"
#include "text/editor/session.h"
#include "text/model/lists/typed_label.h"
#include "text/view/icon_mark.h"
#include "text/view/inplace_transient.h"

// Lists that are made of labels while these are typed.

// Whether somebody who types whole lines types an item once more, with its mark. Behind one that he has typed
// just now stands text, as in "- 2. floor".
bool InplaceKeyboard::isTypedAnew(int item) const {
  const TextEditorFragment* behind = session_.model->anchor().getFragment();
  return typesWholeLines() && typedItem_ != item && (!behind || behind->endsParagraph());
}

void InplaceKeyboard::autoListAfterSeparator() {
  const InplaceOptions& options = session_.editor.options;
  TextEditor& model = *session_.model;
  const int paragraph = model.anchor().paragraph;
  if (!session_.numbering || options.numberingDisabled || options.autolistDisabled) return;
  const ListNumberingState& item = model.paragraphAt(paragraph)->listState;
  const bool isItem = item.isInList();
  if (isItem && !isTypedAnew(paragraph)) return;
  const std::optional<TypedLabel> label = detectAutoList(model.anchor());
  if (!label) return;
  const bool isSame = isItem && label->state.labelText() == item.labelText();
  const std::optional<int> before = session_.numbering->itemBeforeTypedLabel(paragraph, *label);
  if (!isSame && !before) return;

  const bool isStep = !typesWholeLines();  // Undo takes these back as they came
  if (isStep) session_.undoStack->push(InplaceUndo::List);
  model.setSelectionRange(model.paragraphStartLocation(paragraph), label->end);
  model.deleteSelection();
  if (!isSame) session_.numbering->putBehind(*before, paragraph, label->state);
  if (isStep)
    session_.numbering->applyListIndents(paragraph, ListIndents::IndentAndHang);
  else if (!isSame && (!isItem || *before >= 0))
    session_.numbering->indentBelow(*before, paragraph);
  if (auto* mark = session_.transient->find<InplaceAutoNumberControl>(InplaceSlot::AutoNumberControl))
    mark->show(paragraph);
  model.setCaret(model.paragraphStartLocation(paragraph));
  model.commitContents();
  if (isStep) model.typingState = InplaceSession::kMadeAutoList;
  typedItem_ = paragraph;
  session_.notifyObservers(kListChanged);
}
