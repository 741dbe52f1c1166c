/*
 * Writes the edited model back into the text entity, at once with commit() or, after
 * putOffCommit(), when mtext() is next called. The put-off way only borrows the fields and leaves
 * them with the model; commit() hands them over together with the contents.
 */
#include "text/model/contents_text.h"
#include "text/model/inplace_text_editor.h"
#include "text/model/text_editor.h"

namespace {

// How an edit of single-line text ends that keeps what was typed.
constexpr unsigned kEndedByEnter = 4;
constexpr unsigned kNothingLeftToEdit = 6;

}  // namespace

KxDbMText* TextEditor::mtext() const {
  if (copy_ == Copy::IsOld) {
    // Set before the callback and the writer run: if they ask for mtext() again, they get the
    // entity as it is instead of starting another write.
    copy_ = Copy::IsBeingWritten;
    if (editorCallback) editorCallback->layoutBeforeCommit();
    KxArray<KxDbField*> fields;
    mtext_->updateContents(writeContents(fields, false));
    copy_ = Copy::IsCurrent;
  }
  return mtext_.get();
}

void TextEditor::putOffCommit() {
  copy_ = Copy::IsOld;
  awaitsLayout_ = true;
}

void TextEditor::commit() {
  copy_ = Copy::IsCurrent;  // once this is done
  if (editorCallback) editorCallback->layoutBeforeCommit();
  KxArray<KxDbField*> fields;
  KxString contents = writeContents(fields, true);
  if (editorCallback) {
    // Has to come before the expansion and setContents(), which take the string as it is by then.
    if (editorCallback->isSingleLineKind() && editorCallback->exitCode() == kEndedByEnter)
      restoreNumericPercentCodes(contents);
    editorCallback->expandDimensionText(contents, fields, true);
  }
  if (fields.isEmpty())
    mtext_->setContents(contents);
  else
    mtext_->setContents(contents, fields);
}

void TextEditor::commitContents() {
  commit();
  if (!editorCallback) return;
  editorCallback->redraw(true);
  if (!isLoaded()) editorCallback->finishEdit(kNothingLeftToEdit, false, false);
}

void TextEditor::rememberParagraphFormat(const KxString& typedSeparator) {
  const TextEditorParagraph* paragraph = anchor_.getParagraph();
  if (paragraph && paragraph->listState.isInList()) return;  // its format is the list's
  // Without a paragraph the default format is remembered.
  const TextEditorParagraphFormat format = paragraph ? paragraph->format : TextEditorParagraphFormat();
  rememberedFormat = {typedSeparator, format.firstIndent, format.leftIndent, format.tabStops};
}
