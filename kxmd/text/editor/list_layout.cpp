#include "text/editor/session.h"

// Lists through the layouts of a text, which only knows paragraphs with labels as ordinary characters.

namespace {

// The last fragment of an item's label.
TextEditorLocation labelEnd(const TextEditor& model, int item) {
  TextEditorLocation at(model, item);
  for (int i = model.paragraphAt(item)->listState.labelLength; i > 1; --i) at = at.next(LineEnds::Skip);
  return at;
}

// Typing over a label's end can take its tab away.
void restoreTab(TextEditor& model, const TextEditorLocation& at) {
  const TextEditorFragment* last = at.getFragment();
  if (!last || last->isCharacter(L"\t")) return;
  const TextEditorFragment* before = at.previous(LineEnds::Skip).getFragment();
  at.getLine()->insertFragment(at.fragment,
                               std::make_unique<TextEditorFragment>(
                                   L"\t", before ? before->attributes() : model.firstInternedAttributes()));
}

// Text behind a lone bullet isn't written in the bullet's font.
void restoreTextFont(TextEditor& model, const ListNumberingState& list, const TextEditorLocation& labelEnd) {
  TextEditorFragment* end = labelEnd.next(LineEnds::Skip).getFragment();
  const bool isLoneBullet = list.type() == kBullet && list.levels[list.depth - 1].bullet == kMiddleDot &&
                            end && end->endsParagraph() && end->attributes();
  if (!isLoneBullet) return;
  TextEditorCharAttributes attributes = *end->attributes();
  attributes.setFontOf(*model.firstInternedAttributes());
  end->setAttributes(model.addAttributes(attributes));
}

}  // namespace

void InplaceSession::snapshotListStates() {
  if (!numbering || model->paragraphCount() == 0) return;
  numbering->headStates.clear();
  numbering->tailStates.clear();
  for (int i = 0; i < model->paragraphCount(); ++i)
    (i <= model->anchor().paragraph ? numbering->headStates : numbering->tailStates)
        .push_back(model->paragraphAt(i)->listState);
}

void InplaceSession::afterLayoutPass() {
  if (kind == Dimension) dimensionText.markValue(*model);
  if (!numbering) return;
  numbering->restoreStates();
  for (int i = 0; i < model->paragraphCount(); ++i) {
    const ListNumberingState& list = model->paragraphAt(i)->listState;
    if (!list.isInList()) continue;
    restoreTab(*model, labelEnd(*model, i));
    restoreTextFont(*model, list, labelEnd(*model, i));
  }
  model->leaveLabelEnds();
}
