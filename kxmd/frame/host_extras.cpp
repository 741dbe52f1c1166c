/*
 * Hands each question and notice of the module to one function of the host, with the arguments
 * unchanged. The two factories at the end build the text editor and the text stack as classes with
 * a second interface each. plain_extras.cpp defines the same functions with neutral answers, so a
 * program can link only one of the two.
 */
#include "access/extras.h"
#include "kxcore/extras.h"
#include "text/editor/inplace_editor.h"
#include "text/model/stack.h"

void tellFailure(const wchar_t* text) { kxedComplain(text); }

KxString newFilePath(const KxString& typed) { return kxutNewFilePath(typed); }

KxString menuGroupIn(const KxString& file) { return kxedMenuGroupIn(file); }

bool agreeToCloseAll(const KxApDocument* kept, bool endsApplication) {
  return kxedAgreeToCloseAll(kept, endsApplication);
}

bool givesUpReferenceEdit(const KxApDocument* document) { return kxedGivesUpReferenceEdit(document); }

bool givesUpView(const KxApDocument* document) { return kxedGivesUpView(document); }

void followMovedCells(KxDbObjectId from, const KxCellRange& cells, const KxDbTable& to, int rows, int columns,
                      const KxArray<KxDbObjectId>& fields) {
  kxdbFollowMovedCells(from, cells, to, rows, columns, fields);
}

void shiftCopiedFormula(KxDbObjectId field, int rows, int columns) {
  kxdbShiftCopiedFormulas(field, rows, columns);
}

// The value starts as the number and not as text; the contents go to kxdbSetLook only after that,
// so the number itself comes from the first argument.
KxValue numberInContents(double number, const KxString& contents) {
  KxValue value = number;
  kxdbSetLook(value, contents);
  return value;
}

void tellLeftOutCells(const KxDbTable& table, const KxCellRange& cells) { kxdbTellLeftOut(table, cells); }

void keepMeasuredValues(const KxArray<KxDbObjectId>& scaled, double factor) {
  kxdbKeepMeasuredValues(scaled, factor);
}

bool typesWholeLines() { return kxedTypesWholeLines(); }

namespace {

class EditorWithTypedText final : public KxEdInplaceTextEditor, public KxTypedText {
 public:
  // The class name must stay in front. A plain hasTypedText() would call this same override again
  // without end. The same holds for the other forwarding methods here.
  bool hasTypedText() const override { return KxEdInplaceTextEditor::hasTypedText(); }
  void writeTypedText(KxArray<KxDbEntity*>& newTexts) override {
    KxEdInplaceTextEditor::writeTypedText(newTexts);
  }
};

class StackWithFields final : public TextEditorStack, public KxStackFields {
 public:
  void markField(bool isInLower, int begin, int end) override {
    TextEditorStack::markField(isInLower, begin, end);
  }
};

}  // namespace

// The caller owns the result and sees it as the base type.
std::unique_ptr<KxEdInplaceTextEditor> newTextEditor() { return std::make_unique<EditorWithTypedText>(); }
std::unique_ptr<TextEditorStack> newTextStack() { return std::make_unique<StackWithFields>(); }
