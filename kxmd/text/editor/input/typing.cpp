#include "access/extras.h"
#include "kxcore/text_editor.h"
#include "text/editor/input/keyboard.h"
#include "text/editor/input/typed_codes.h"
#include "text/editor/session.h"
#include "text/editor/spelling.h"
#include "text/editor/text_lines.h"
#include "text/editor/undo_scope.h"
#include "text/model/codes.h"
#include "text/model/fonts.h"
#include "text/model/selection_walk.h"

// The way of typed text into the model.

bool hasSelectedField(const TextEditor& model) {
  const std::vector<TextEditorLocation> places = selectedPlaces(model, ListLabels::Include);
  return std::any_of(places.begin(), places.end(),
                     [](const TextEditorLocation& at) { return at.getFragment()->isPartOfField(); });
}

namespace {

bool isBreak(const TextEditorFragment* fragment) {
  return fragment && (fragment->endsParagraph() || fragment->isCharacter(kMaskBreak));
}

wchar_t characterOfSymbol(const KxString& code) {
  if (code == L"%%D") return L'\u00B0';
  if (code == L"%%P") return L'\u00B1';
  if (code == L"%%C") return L'\u2205';
  return code.length() == 1 ? code.view().front() : L'\0';
}

// Typed "<>" would be read as a dimension's measured value.
bool endsTypedMark(const TextEditorLocation& caret) {
  const TextEditorLine* line = caret.getLine();
  const TextEditorFragment* opening = line ? line->fragmentAt(caret.fragment - 2) : nullptr;
  return opening && opening->isCharacter(L"<");
}

}  // namespace

// Who types "<>" means the measured value. Where that is there already, he goes on behind it.
bool InplaceKeyboard::completesMeasurementMark() {
  TextEditor& model = *session_.model;
  TextEditorLocation caret = model.anchor();
  TextEditorLine* line = caret.getLine();
  const TextEditorFragment* opening = line ? line->fragmentAt(caret.fragment - 1) : nullptr;
  if (session_.kind != InplaceSession::Dimension || session_.dimensionText.valuePosition < 0 ||
      !model.isSelectionEmpty() || !opening || !opening->isCharacter(L"<"))
    return false;
  session_.undoStack->push(InplaceUndo::Delete);
  --caret.fragment;
  line->fragments.remove(caret.fragment, caret.fragment + 1);
  model.setCaret(caret);
  model.commitContents();
  const TextEditorLocation at = model.anchor();
  if (const TextEditorFragment* behind = at.getFragment(); behind && behind->text() == kMeasurementMark)
    model.setCaret(at.next(LineEnds::Skip));
  return true;
}

bool InplaceKeyboard::isBehindPossibleEnd() const {
  return session_.model->typingState == InplaceSession::kMayHaveEndedFraction;
}

void InplaceKeyboard::insertText(const KxString& text, bool isSymbol) {
  if (text == L">" && !isSymbol && completesMeasurementMark()) return;
  TextEditor& model = *session_.model;
  const bool mayEndFraction = isBehindPossibleEnd();
  const TextEditorFragment* behind = model.anchor().getFragment();
  if (isOverwriting_ && !isSymbol && text != kHardSpace && model.isSelectionEmpty() && !isBreak(behind)) {
    isFieldReplaced_ = behind && behind->isPartOfField();
    session_.undoStack->push(InplaceUndo::Typing);
    model.cursor().deleteChar(true);
  }
  insertTextAtCaret(text, isSymbol);

  if (session_.textOptions & kRemovesTypedMarks && text == L">" && endsTypedMark(model.anchor())) {
    session_.undoStack->push(InplaceUndo::Delete);
    TextEditorLocation caret = model.anchor();
    caret.fragment -= 2;
    caret.getLine()->fragments.remove(caret.fragment, caret.fragment + 2);
    model.setCaret(caret);
    model.commitContents();
  }
  if (!isSymbol) autoStack(mayEndFraction);
}

void InplaceKeyboard::insertFragment(const KxString& text, bool isSymbol) {
  TextEditor& model = *session_.model;
  if (!isSymbol)
    return text == L"%" ? model.cursor().insertText(kPercentSign) : model.cursor().insertText(text);

  TextEditorCharAttributes attributes = model.cursor().insertionAttributes;
  const wchar_t character = characterOfSymbol(text);
  if (character && !fontHasCharacter(attributes, character)) attributes.setTechnicalFont();
  TextEditorLocation caret = model.anchor();
  caret.getLine()->insertFragment(
      caret.fragment, std::make_unique<TextEditorFragment>(text, model.addAttributes(attributes)));
  ++caret.fragment;
  model.setCaret(caret);
}

void InplaceKeyboard::insertTextAtCaret(const KxString& text, bool isSymbol) {
  TextEditor& model = *session_.model;
  if (text.isEmpty() || !model.anchor().getLine()) return;
  bool isPlainLetter = !std::exchange(isFieldReplaced_, false) && !isSymbol && text.length() == 1;
  session_.undoStack->push(isSymbol ? InplaceUndo::Symbol : InplaceUndo::Typing);
  if (const TextEditorSelection* selection = model.selection()) {
    isPlainLetter = isPlainLetter && !hasSelectedField(model);
    if (session_.numbering)
      session_.numbering->unlinkSelectedParagraphs(typesWholeLines() && session_.isWholeTextSelected());
    const TextEditorFragment* first = selection->location().getFragment();
    if (first && first->attributes()) model.cursor().insertionAttributes = *first->attributes();
    model.deleteSelection();
  }
  endFormatCopy(session_);

  InplaceUndoScope scope(session_, InplaceUndoScope::FromEnd);
  const TextEditorLocation at = model.anchor();
  const TextEditorParagraph& paragraph = *at.getParagraph();
  const bool isBehindLabel =
      paragraph.listState.isInList() && at == model.paragraphStartLocation(at.paragraph);
  const bool isAtLineEnd = at.fragment + 1 >= at.getLine()->fragmentCount();
  const bool needsCommit = !isPlainLetter || model.awaitsLayout() || at.fragment == 0 ||
                           (paragraph.listState.isInList() && isAtLineEnd);

  insertFragment(text, isSymbol);
  if (!isSymbol && text == kColumnBreak && session_.numbering) {
    model.commitContents();
    session_.numbering->continueListInNext(model.anchor().paragraph);
  }
  if (!isSymbol) foldTypedCode(session_);
  checkSpellingAroundCaret(session_);
  if (isBehindLabel) model.refreshListLabelAttributes(at.paragraph);
  session_.updateAutoNumberControl();
  const bool joinsLineBefore = at.fragment == 0 && at.line > 0;  // where a fraction may have begun
  if (isPlainLetter && !joinsLineBefore && isTypedAhead()) {
    model.putOffCommit();
    scope.setUnseen();
  } else if (!needsCommit && quickRedraw()) {
    scope.setQuicklyRedrawn();
  } else {
    model.commitContents();
  }
}

std::optional<bool> InplaceKeyboard::quickRedraw() {
  if (session_.kind != InplaceSession::Multiline) return std::nullopt;
  KxArray<KxDbField*> fields;
  const KxString contents = session_.model->writeContents(fields, false);
  session_.caretFollowPending = true;
  const bool isRedrawn = session_.model->mtext()->updateContents(contents);
  session_.caretFollowPending = false;
  if (isRedrawn) session_.redraw(true);
  return isRedrawn;
}

namespace {

bool isInEmptyLastLine(const TextEditor& model) {
  return !model.anchor().hasNext() && model.anchor().fragment == 0;
}

// Of a selection that starts in one.
void leaveOutLabel(TextEditor& model) {
  const auto [first, last] = std::minmax({model.anchor(), model.active()});
  if (!model.isInListLabel(first)) return;
  const TextEditorLocation start = model.paragraphStartLocation(first.paragraph);
  model.setSelectionRange(start, std::max(start, last));
}

bool isInEmptyItem(const TextEditor& model) {
  const TextEditorLocation at = model.anchor().atFragment();
  const TextEditorFragment* behind = at.getFragment();
  return model.paragraphAt(at.paragraph)->listState.isInList() &&
         at == model.paragraphStartLocation(at.paragraph) && behind && behind->isCharacter(kParagraphBreak);
}

void endList(TextEditor& model, TextEditorNumbering& numbering, int paragraph) {
  numbering.unlinkParagraph(paragraph, LabelCharacters::Remove);
  model.paragraphAt(paragraph)->resetFormat();
  model.setCaret(TextEditorLocation(model, paragraph));
}

// At the caret, which goes on in the second half.
void breakParagraph(TextEditor& model) {
  const int below = model.anchor().paragraph + 1;
  model.cursor().insertParagraphBreak();
  model.setCaret(TextEditorLocation(model, below));
  model.paragraphAt(below)->listState.isDividedOff = true;
}

}  // namespace

// Whoever types whole lines gives them their marks himself. Only texts that were items before stay such.
void InplaceKeyboard::goOnBehindItem(int item) {
  TextEditor& model = *session_.model;
  session_.numbering->continueListInNext(item);
  const bool isNew = std::exchange(typedItem_, -1) == item;
  const bool isBelowPlain = isNew || model.isParagraphEmpty(item + 1);
  if (!typesWholeLines() || (!isBelowPlain && !model.isParagraphEmpty(item))) return;
  const int plain = isBelowPlain ? item + 1 : item;
  session_.numbering->unlinkParagraph(plain, LabelCharacters::Remove);
  model.paragraphAt(plain)->resetFormat();
}

void InplaceKeyboard::newParagraph() {
  TextEditor& model = *session_.model;
  if (session_.lines && (!session_.lines->isTextEntry || isInEmptyLastLine(model)))
    return session_.finishEdit(InplaceSession::kEndedWithEnter, true, true);
  const bool mayEndFraction = isBehindPossibleEnd();
  endFormatCopy(session_);
  session_.undoStack->push(InplaceUndo::Typing);
  if (typesWholeLines()) session_.undoStack->endRun();
  if (!session_.numbering) {
    model.deleteSelection();
    const InplaceUndoScope scope(session_, InplaceUndoScope::FromEnd);
    model.cursor().insertParagraphBreak();
    return model.commitContents();
  }
  TextEditorNumbering& numbering = *session_.numbering;
  leaveOutLabel(model);
  numbering.unlinkSelectedParagraphs(session_.isWholeTextSelected());
  model.deleteSelection();
  const int paragraph = model.anchor().paragraph;
  if (isInEmptyItem(model) && typesWholeLines())
    model.paragraphAt(paragraph)->listState.isDividedOff = false;  // of a form, and stays also at its end
  else if (isInEmptyItem(model))
    endList(model, numbering, paragraph);
  breakParagraph(model);
  {
    const SelectionOffsetsGuard selection(model);
    if (model.paragraphAt(paragraph)->listState.isInList()) goOnBehindItem(paragraph);
    session_.hideAutoNumberControl();
    session_.notifyObservers(kListChanged);
    model.commitContents();
  }
  autoStack(mayEndFraction);
}
