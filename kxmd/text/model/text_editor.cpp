/*
 * Sets up the editor with its copy of the text, and keeps the ends of the selection, their
 * character offsets and the typing state in step. setSelectionRange() does this in full, and
 * passInserted() has a shorter way for a character that was just inserted. Both attribute methods
 * hand their object to the table, which decides what fragments share.
 */
#include "text/model/text_editor.h"

#include "text/model/inplace_text_editor.h"
#include "text/model/services.h"

TextEditor::TextEditor()
    : services_(std::make_unique<TextEditorServices>(*this)), mtext_(std::make_unique<KxDbMText>()) {
  mtext_->setTextEditorServices(services_.get());
  mtext_->setLineWeight(0);
}

TextEditor::~TextEditor() {
  freeParagraphs();
  // The paragraphs, columns and attribute table are destroyed before mtext_, so the copy must not
  // be able to call the services by then.
  mtext_->setTextEditorServices(nullptr);
}

bool TextEditor::isLoaded() const {
  // False from the moment beginLayout() frees the paragraphs until new ones arrive, so
  // setSelectionRange() does nothing in between.
  return columns_.count() > 0 && !paragraphs_.isEmpty() && !attributeTable_.isEmpty();
}

bool TextEditor::hasManualColumnHeights() const {
  return mtext_->getColumnType() == KxDbMText::kDynamicColumns && !mtext_->getColumnAutoHeight();
}

TextEditorCharAttributes* TextEditor::internAttributes(std::unique_ptr<TextEditorCharAttributes> attributes) {
  return attributeTable_.intern(std::move(attributes));
}

const TextEditorCharAttributes* TextEditor::addAttributes(const TextEditorCharAttributes& attributes) {
  return attributeTable_.add(std::make_unique<TextEditorCharAttributes>(attributes));
}

void TextEditor::setDefaultHeight(double height) {
  // Needs a layout to have run, as the first attributes are null before. The change is made on a
  // copy and handed to the table.
  TextEditorCharAttributes look = *firstInternedAttributes();
  look.setHeight(height);
  setDefaultAttributes(look);
}

TextEditorSelection* TextEditor::selection() { return isSelectionEmpty() ? nullptr : &selection_; }

TextEditorSelectionBase* TextEditor::activeSelectionBase() {
  if (isSelectionEmpty()) return &cursor_;
  return &selection_;
}

void TextEditor::setSelectionRange(TextEditorLocation anchor, TextEditorLocation active,
                                   SelectionNotice notice) {
  if (!isLoaded()) return;
  // Both places are settled before the offsets are counted, since the offsets have to belong to
  // the final places.
  anchor_ = isAtLabelEnd(anchor) ? paragraphStartLocation(anchor.paragraph) : anchor;
  active_ = isAtLabelEnd(active) ? paragraphStartLocation(active.paragraph) : active;
  anchorOffset_ = anchor_.charOffset(TextSide::Start);
  // A caret is counted only once, as counting goes through the text before it.
  activeOffset_ = active_ == anchor_ ? anchorOffset_ : active_.charOffset(TextSide::Start);
  typingState = 0;
  if (notice != SelectionNotice::None && editorCallback)
    editorCallback->refreshAfterChange(notice == SelectionNotice::RefreshAndSyncAttributes);
}

void TextEditor::passInserted() {
  TextEditorLocation caret = anchor_;
  ++caret.fragment;
  const TextEditorFragment* behind = caret.getFragment();
  const bool isCounted = behind && behind->kind() != TextEditorFragment::kFieldContinuation;
  // The short way needs a caret with a counted fragment behind it. Otherwise the offset may not
  // grow by just one, or the caret may have to leave a label's end, so setCaret() works out both
  // anew.
  if (!isSelectionEmpty() || !isCounted) return setCaret(caret);
  anchor_ = active_ = caret;
  // Both offsets get the same new value, such as 42 after 41.
  activeOffset_ = ++anchorOffset_;
  typingState = 0;
}

bool TextEditor::isAtLabelEnd(const TextEditorLocation& at) const {
  return at.getLine() && !at.getFragment() && isInListLabel(at);
}

void TextEditor::leaveLabelEnds() {
  // Selects again only when a place has to move, since that clears typingState.
  if (isAtLabelEnd(anchor_) || isAtLabelEnd(active_)) setSelectionRange(anchor_, active_);
}
