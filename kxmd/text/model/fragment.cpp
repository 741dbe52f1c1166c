/*
 * Keeps a fragment's kind, text, stack and field consistent: changing one of them drops or closes
 * what no longer fits, and the plain-text form follows from the kind.
 */
#include "text/model/fragment.h"

#include "access/extras.h"
#include "text/model/codes.h"

TextEditorFragment::~TextEditorFragment() = default;

void TextEditorFragment::setKind(int kind) {
  stack_.reset();
  // Lets go without closing, unlike setText() and makeStack().
  field_.release();
  kind_ = kind;
}

void TextEditorFragment::setText(const KxString& text) {
  text_ = text;
  kind_ = kCharacter;
  stack_.reset();
  field_.close();
}

KxString TextEditorFragment::text() const {
  return kind_ == kStack && stack_ ? stack_->upper() + stack_->separatorText().view() + stack_->lower().view()
                                   : text_;
}

bool TextEditorFragment::endsParagraph() const {
  return isCharacter(kParagraphBreak) || isCharacter(kColumnBreak);
}

TextEditorStack* TextEditorFragment::makeStack() {
  field_.close();
  // An existing stack is kept with its contents.
  if (!stack_) stack_ = newTextStack();
  kind_ = kStack;
  return stack_.get();
}

void TextEditorFragment::setField(KxDbField* field) {
  // The field already held must not be wrapped again, or the old pointer would close it while the
  // new one holds it.
  if (field != field_.get()) field_ = KxDbObjectPointer<KxDbField>(field);
  // With null the old text stays.
  if (field) text_ = field->getFieldCode(KxDbField::kEvaluatedText);
}

void TextEditorFragment::setAttributes(KxDbTextEditorCharAttributes* interned) {
  attributes_ = static_cast<TextEditorCharAttributes*>(interned);
}

void TextEditorFragment::setExtents(double x, double advance, double height) {
  x_ = x;
  advance_ = advance;
  height_ = height;
}

KxString fragmentPlainText(const TextEditorFragment* fragment, bool percentAsSingle) {
  if (!fragment) return {};
  switch (fragment->kind()) {
    case TextEditorFragment::kCharacter:
      if (fragment->endsParagraph()) return L"\n";
      if (fragment->isCharacter(kHardSpace)) return L"\u3000";
      if (percentAsSingle && fragment->isCharacter(kPercentSign)) return L"%";
      return fragment->text();
    case TextEditorFragment::kKeptCode:
      return fragment->text();
    default:
      // One for each such fragment, the continuations of a field included.
      return L"\uFFFF";
  }
}
