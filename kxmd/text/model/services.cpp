/*
 * Lets the text engine rebuild the editor's model. beginLayout() empties it, the append and intern
 * calls fill it, and endLayout() has the editor complete it. What concerns the edit on screen goes
 * to editorCallback, which may be null.
 */
#include "text/model/services.h"

#include "text/model/default_attributes.h"
#include "text/model/inplace_text_editor.h"
#include "text/model/text_editor.h"

TextEditorServices::~TextEditorServices() = default;

void TextEditorServices::beginLayout() {
  owner_.mtext();  // takes what only the model has
  owner_.awaitsLayout_ = false;
  if (owner_.editorCallback) owner_.editorCallback->snapshotListStates();
  // Has to follow mtext(), since edits that only these paragraphs hold would be lost.
  owner_.freeParagraphs();
  // Gives defaultAttributes() an entry to answer while the model is being filled.
  owner_.addAttributes(defaultAttributesOf(owner_.look()));
}

void TextEditorServices::endLayout() { owner_.completeLayout(); }

void TextEditorServices::updateBackground(KxGiWorldDraw* draw, KxGiContext* context) {
  if (owner_.editorCallback) owner_.editorCallback->updateBackground(draw, context);
}

KxDbTextEditorCharAttributes* TextEditorServices::defaultAttributes() {
  return owner_.attributeTable_.first();
}

// Takes ownership of the given object. Callers have to go on with the answer, since the table may
// have had equal attributes already.
KxDbTextEditorCharAttributes* TextEditorServices::internAttributes(KxDbTextEditorCharAttributes* attributes) {
  return owner_.internAttributes(
      std::unique_ptr<TextEditorCharAttributes>(static_cast<TextEditorCharAttributes*>(attributes)));
}

TextEditorParagraphInternal* TextEditorServices::appendParagraph() { return owner_.insertParagraph(-1); }

TextEditorColumnInternal* TextEditorServices::appendColumn() { return owner_.columns().append(); }

bool TextEditorServices::isMultilineKind() {
  return !owner_.editorCallback || owner_.editorCallback->isMultilineKind();
}

bool TextEditorServices::consumePendingKey() {
  // While the copy is being written the callback isn't asked, so a key that waits there isn't used
  // up.
  const bool isPending = owner_.copy_ == TextEditor::Copy::IsBeingWritten ||
                         (owner_.editorCallback && owner_.editorCallback->consumePendingKey());
  // This only sets the mark, and beginLayout() clears it.
  owner_.awaitsLayout_ |= isPending;
  return isPending;
}
