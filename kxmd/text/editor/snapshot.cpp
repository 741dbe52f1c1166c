/*
 * Saves the state of an edit and brings it back. takeSnapshot copies formatting, contents,
 * selection and typing state, and restoreSnapshot puts them back in an order that suits the
 * layout. undo and redo wrap a step of the undo stack: they end a format copy first and bring the
 * controls and the display up to date afterwards.
 */
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"

std::unique_ptr<InplaceSnapshot> InplaceSession::takeSnapshot() {
  auto snapshot = std::make_unique<InplaceSnapshot>();
  snapshot->look = std::make_unique<KxDbMText>();
  copyMTextProperties(*model->mtext(), *snapshot->look, true, false);
  snapshot->contents = keptContents.keep(*model->mtext());
  // Kept as offsets, not as locations, because restoring replaces the contents that a location
  // refers to.
  snapshot->anchorOffset = model->anchor().charOffset(TextSide::Start);
  snapshot->activeOffset = model->active().charOffset(TextSide::Start);
  snapshot->insertionAttributes = model->cursor().insertionAttributes;
  snapshot->typingState = model->typingState;
  snapshot->valuePosition = dimensionText.valuePosition;
  snapshot->linePosition = dimensionText.linePosition;
  // Without numbering the lists stay unset, and restoreSnapshot then leaves list states and
  // options alone.
  if (!numbering) return snapshot;
  snapshot->lists =
      InplaceSnapshot::Lists{{}, editor.options.autolistDisabled, editor.options.numberingDisabled};
  for (const auto& paragraph : model->paragraphs()) snapshot->lists->states.push_back(paragraph->listState);
  return snapshot;
}

void InplaceSession::restoreSnapshot(const InplaceSnapshot& snapshot) {
  // The layout reads these.
  dimensionText.valuePosition = snapshot.valuePosition;
  dimensionText.linePosition = snapshot.linePosition;
  if (snapshot.lists)
    for (const auto& paragraph : model->paragraphs()) paragraph->listState = {};

  copyMTextProperties(*snapshot.look, *model->mtext(), true, false);
  keptContents.restore(snapshot.contents, *model->mtext());
  updateAnnotationFactor();
  redraw(true);

  // The offsets count in the restored text, so the selection has to wait until the contents are
  // back.
  TextEditorLocation anchor(*model), active(*model);
  anchor.setCharOffset(snapshot.anchorOffset, TextSide::Start);
  active.setCharOffset(snapshot.activeOffset, TextSide::Start);
  model->setSelectionRange(anchor, active);
  model->cursor().insertionAttributes = snapshot.insertionAttributes;
  if (snapshot.lists) {
    // The counts may differ: with 5 paragraphs and 3 saved states, only the first 3 paragraphs get
    // one.
    const int count = std::min(model->paragraphCount(), static_cast<int>(snapshot.lists->states.size()));
    for (int i = 0; i < count; ++i)
      model->paragraphAt(i)->listState = snapshot.lists->states[static_cast<std::size_t>(i)];
    // These options belong to the editor and not to the session, so going back a step can also
    // change them.
    editor.options.autolistDisabled = snapshot.lists->autolistDisabled;
    editor.options.numberingDisabled = snapshot.lists->numberingDisabled;
  }
  model->typingState = snapshot.typingState;
  redraw(true);
  notifyObservers(kEverythingChanged);
}

void InplaceSession::undo() {
  endFormatCopy(*this);
  undoStack->undo();
  hideAutoNumberControl();
  updateStackControl();
  redraw(true);
}

void InplaceSession::redo() {
  endFormatCopy(*this);
  undoStack->redo();
  hideAutoNumberControl();
  updateStackControl();
  redraw(true);
}
