#include "text/model/codes.h"
#include "text/model/inplace_text_editor.h"
#include "text/model/text_editor.h"
#include "text/model/tolerance.h"

void TextEditor::loadFromMText(const KxDbMText& source, PercentSigns percentSigns, bool isTableCell) {
  // Several lines are turned to a user who would see them from behind. A single one stays in its place.
  const bool isSingleLine = editorCallback && editorCallback->isSingleLineKind();
  copyMTextProperties(source, *mtext_, false, !isSingleLine && source.normal().z < -kTolerance);
  if (isTableCell) kxdbPrepareCellText(*mtext_);
  if (!canOpenAllFields(source)) {
    mtext_->setContents({});
    return freeParagraphs();
  }
  copyMTextContentsWithFields(source, *mtext_, percentSigns);
  mtext_->explodeFragments([](const KxDbMTextFragment&, void*) { return 1; });
  KxString text;
  if (mtext_->text(text) == Kstx::eOk && text.isEmpty() && !mtext_->hasFields())
    mtext_->setContents(kParagraphBreak);
}
