/*
 * Gives characters a new look, or sets the one that typing goes on with. The setters pass a small
 * function to change(), which runs it on the cursor when nothing is selected and on the selection
 * otherwise, so the function has to work with both types. Changes that need existing text go
 * through changeSelection(). Both end a format copy, push an undo step before they touch the text,
 * and tell the observers last. The toggles read the present state first and then call the setters.
 */
#include "text/editor/formatting.h"

#include "kxbase/status.h"
#include "kxcore/units.h"
#include "text/editor/session.h"
#include "text/editor/spelling.h"
#include "text/editor/undo_scope.h"
#include "text/model/selection_offsets_guard.h"
#include "text/model/text_styles.h"
#include "text/model/tolerance.h"
#include "text/view/panel.h"

namespace {

// Both ways of changing push an undo step, so these flags go out with every notice from here.
constexpr unsigned kUndoState = kUndoChanged | kRedoChanged;

bool isBetween(double value, double least, double most) { return value >= least && value <= most; }

}  // namespace

template <typename Change>
void InplaceFormatting::change(InplaceUndo action, unsigned changes, Change apply) {
  TextEditor& model = *session_.model;
  endFormatCopy(session_);
  session_.undoStack->push(action);
  if (model.isSelectionEmpty()) {
    apply(model.cursor());
  } else {
    // Lasts until the contents are committed, and ends before the observers are told.
    const InplaceUndoScope scope(session_, InplaceUndoScope::FromStart, true);
    apply(*model.selection());
    // Brings the look for typing in line with the text that has just changed.
    model.cursor().syncInsertionAttributes();
    model.commitContents();
  }
  session_.notifyObservers(changes | kUndoState);
}

void InplaceFormatting::setBold(bool on) {
  change(InplaceUndo::Style, kBoldChanged, [&](auto& text) { text.setBold(on); });
}
void InplaceFormatting::setItalic(bool on) {
  change(InplaceUndo::Style, kItalicChanged, [&](auto& text) { text.setItalic(on); });
}
void InplaceFormatting::setStrikethrough(bool on) {
  change(InplaceUndo::Style, kStrikethroughChanged, [&](auto& text) { text.setStrikethrough(on); });
}
void InplaceFormatting::setUnderline(bool on) {
  change(InplaceUndo::Style, kUnderlineChanged, [&](auto& text) { text.setUnderline(on); });
}
void InplaceFormatting::setOverline(bool on) {
  change(InplaceUndo::Style, kOverlineChanged, [&](auto& text) { text.setOverline(on); });
}

void InplaceFormatting::toggleBold() {
  if (session_.kind == InplaceSession::SingleLine) return;
  const TextEditorStyleState state = session_.model->activeSelectionBase()->getBold();
  // Without a common value, value_or(false) makes the new state true, so partly bold text becomes
  // bold throughout. With neither a common value nor a uniform font, nothing happens.
  if (state.value || state.fontUniform) setBold(!state.value.value_or(false));
}

void InplaceFormatting::toggleItalic() {
  if (session_.kind == InplaceSession::SingleLine) return;
  const TextEditorStyleState state = session_.model->activeSelectionBase()->getItalic();
  if (state.value || state.fontUniform) setItalic(!state.value.value_or(false));
}

void InplaceFormatting::toggleUnderline() {
  // Works in a single-line text too, unlike bold and italic.
  setUnderline(!session_.model->activeSelectionBase()->getUnderline().value_or(false));
}
void InplaceFormatting::toggleOverline() {
  setOverline(!session_.model->activeSelectionBase()->getOverline().value_or(false));
}

namespace {

// As this computer has it, or else as it is called.
KxString fileOf(std::wstring_view font) {
  const KxGiFont* known = findFont(font);
  return known ? known->fontName : KxString(font);
}

}  // namespace

bool InplaceFormatting::setFont(const KxString& name) {
  // Without a panel there is no list to look in, so the call changes nothing and returns false.
  const KxFontEntry* font = session_.panel ? session_.panel->lookupFont(name) : nullptr;
  if (!font) return false;
  const std::wstring_view names = font->fontName.view();
  // With no comma, npos shrinks to the length, so that the whole name is the file: "a,b" gives a
  // and b, while "a" gives a and an empty big font.
  const std::size_t comma = std::min(names.find(L','), names.size());
  const KxString file = fileOf(names.substr(0, comma));
  const KxString bigFont = comma < names.size() ? fileOf(names.substr(comma + 1)) : KxString();
  change(InplaceUndo::Font, kFontChanged, [&](auto& text) {
    text.setFont(file, font->isShxFont);
    text.setBigFont(bigFont);
    text.setCharset(font->charset, file);
    text.setPitchAndFamily(font->pitchAndFamily, file);
  });
  return true;
}

void InplaceFormatting::setCharset(int charset) {
  change(InplaceUndo::Font, kFontChanged, [&](auto& text) { text.setCharset(charset, KxString()); });
}

void InplaceFormatting::setColor(const KxCmColor& color) {
  change(InplaceUndo::Color, kColorChanged, [&](auto& text) { text.setColor(color.entityColor()); });
}

void InplaceFormatting::setObliqueAngle(double degrees) {
  // The limits themselves are valid: 85 passes and 85.1 doesn't. A refused value, NaN included,
  // leaves the undo stack and a running format copy alone. The two setters below work the same
  // way.
  if (isBetween(degrees, -85, 85))
    change(InplaceUndo::Shape, kObliqueChanged, [&](auto& text) { text.setOblique(degrees); });
}
void InplaceFormatting::setTracking(double factor) {
  if (isBetween(factor, 0.75, 4))
    change(InplaceUndo::Shape, kTrackingChanged, [&](auto& text) { text.setTracking(factor); });
}
void InplaceFormatting::setWidthFactor(double factor) {
  if (isBetween(factor, 0.1, 10))
    change(InplaceUndo::Shape, kWidthFactorChanged, [&](auto& text) { text.setWidthFactor(factor); });
}

// Tells setTextHeight() whether there is nothing to do. List labels and places without attributes
// don't count, so a label of another height doesn't make the answer false.
bool InplaceFormatting::hasEverywhere(double height) const {
  const TextEditor& model = *session_.model;
  if (model.isSelectionEmpty()) return isSame(height, session_.model->cursor().insertionAttributes.height());
  const auto [start, end] = std::minmax(model.anchor(), model.active());
  for (TextEditorLocation at = start; at < end;) {
    const TextEditorFragment* fragment = at.getFragment();
    if (fragment && fragment->attributes() && !model.isInListLabel(at) &&
        !isSame(height, fragment->attributes()->height()))
      return false;
    const TextEditorLocation next = at.next(LineEnds::Skip);
    // A place that has no next one returns itself, and the walk would never end.
    if (next == at) break;
    at = next;
  }
  return true;
}

// Everything that is measured in the text keeps its proportions.
void InplaceFormatting::scaleText(double height) {
  KxDbMText& text = *session_.model->mtext();
  // Has to be worked out before the old height is overwritten: going from 2 to 5 gives 2.5, and an
  // indent of 4 becomes 10.
  const double ratio = height / text.textHeight();
  text.setTextHeight(height);
  session_.model->setDefaultHeight(height);
  for (const auto& paragraph : session_.model->paragraphs()) {
    TextEditorParagraphFormat& format = paragraph->format;
    for (double* length : {&format.firstIndent, &format.leftIndent, &format.rightIndent, &format.spaceAfter,
                           &format.spaceBefore})
      *length *= ratio;
    // Empties the list before the scaled stops go in, so that no old position stays among them.
    const TextEditorTabStops stops = std::exchange(format.tabStops, {});
    for (const TextEditorTabStop& stop : stops) format.tabStops.add(stop.position * ratio, stop.type);
  }
}

std::optional<double> InplaceFormatting::textHeight() const {
  const auto height = session_.model->activeSelectionBase()->getHeight();
  // With a factor of 50, a height of 125 in the model is reported as 2.5. If the selection gives
  // no height, neither does this.
  return height ? std::optional(*height / session_.annotationFactor) : std::nullopt;
}

void InplaceFormatting::setTextHeight(const KxString& typed) {
  double value = 0;
  // What can't be read as a length changes nothing.
  if (kxdbDisToF(typed, -1, &value) == RTNORM) setTextHeight(value);
}

void InplaceFormatting::setTextHeight(double value) {
  // Written this way round, the test also refuses NaN.
  if (!(value > 0)) return;
  // The reverse of textHeight(): 2.5 at a factor of 50 is stored as 125.
  const double height = value * session_.annotationFactor;
  // Comes before change(), so that setting the same height again adds no undo step and doesn't end
  // a format copy.
  if (hasEverywhere(height)) return;
  TextEditor& model = *session_.model;
  // Of a cell only the letters keep what they get here.
  const bool hasOwnHeight = !session_.isTableCell;
  const bool isWhole =
      hasOwnHeight && session_.kind != InplaceSession::Dimension && session_.isWholeTextSelected();
  // For a caret in an empty text, the text's own height and the default change, but indents and
  // tab stops stay as they are.
  const bool isEmpty =
      hasOwnHeight && model.isSelectionEmpty() && model.startLocation() == model.lastParagraphEnd();
  change(InplaceUndo::Height, kTextHeightChanged, [&](auto& text) {
    text.setHeight(height);
    if (isWhole) return scaleText(height);
    if (!isEmpty) return;
    model.mtext()->setTextHeight(height);
    model.setDefaultHeight(height);
  });
  // Typing goes on with this height, whatever the sync in change() took from the text.
  model.cursor().setHeight(height);
}

template <typename Change>
void InplaceFormatting::changeSelection(InplaceUndo action, unsigned changes, Change apply) {
  TextEditor& model = *session_.model;
  // With only a caret there is nothing to change, so no undo step is pushed and a format copy goes
  // on.
  if (model.isSelectionEmpty()) return;
  session_.undoStack->push(action);
  endFormatCopy(session_);
  // Lives until the end of the method, so it is still in place when the observers are told.
  const SelectionOffsetsGuard guard(model);
  apply(*model.selection());
  model.commitContents();
  session_.notifyObservers(changes | kUndoState);
}

void InplaceFormatting::toUpperCase() {
  changeSelection(InplaceUndo::Case, kUpperCaseChanged, [](auto& text) { text.toUpper(); });
  // Comes last, so that the check reads the letters as they are now.
  checkSpellingAroundCaret(session_);
}
void InplaceFormatting::toLowerCase() {
  changeSelection(InplaceUndo::Case, kLowerCaseChanged, [](auto& text) { text.toLower(); });
  checkSpellingAroundCaret(session_);
}

void InplaceFormatting::removeCharacterFormatting() {
  changeSelection(InplaceUndo::Style, kEverythingChanged, [](auto& text) { text.resetCharFormat(); });
}
void InplaceFormatting::removeParagraphFormatting() {
  changeSelection(InplaceUndo::Style, kEverythingChanged, [](auto& text) { text.resetParagraphFormat(); });
}
void InplaceFormatting::removeAllFormatting() {
  // Both resets run in one call, so that they share one undo step and one notice.
  changeSelection(InplaceUndo::Style, kEverythingChanged, [](auto& text) {
    text.resetCharFormat();
    text.resetParagraphFormat();
  });
}
