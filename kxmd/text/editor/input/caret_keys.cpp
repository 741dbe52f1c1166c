/*
 * Turns the caret keys into a new place in the text. Each handler picks a starting place from the
 * selection and Shift, steps from there, moves the result off list labels and field continuations,
 * and hands it to moveCaret, which sets the selection and brings undo, numbering and spelling into
 * line. The character and line keys can also go on into a neighbouring text or table cell when
 * there is nowhere left to step.
 */
#include "kxcore/input_state.h"
#include "text/editor/input/keyboard.h"
#include "text/editor/session.h"
#include "text/editor/spelling.h"
#include "text/editor/table_cell.h"
#include "text/editor/text_lines.h"
#include "win/keys.h"

// Keys that move the caret, or with Shift an end of the selection.

namespace {

bool isForward(CaretWay way) { return way == CaretWay::On; }

}  // namespace

void InplaceKeyboard::moveCaret(const TextEditorLocation& to) {
  TextEditor& model = *session_.model;
  session_.undoStack->endRun();
  // With no item marked as just typed, a label typed in this item can count as typed anew in
  // isTypedAnew.
  typedItem_ = -1;
  // With Shift the anchor stays and only the active end moves; without it both ends meet at the
  // new place.
  model.setSelectionRange(vredIsPressShift() ? model.anchor() : to, to,
                          SelectionNotice::RefreshAndSyncAttributes);
  session_.updateAutoNumberControl();
  checkSpellingAroundCaret(session_);
}

// From the end of a single-line text into the next one.
bool InplaceKeyboard::moveToOtherText(CaretWay way, bool isAtEnd) {
  return session_.lines && isAtEnd && session_.model->isSelectionEmpty() &&
         session_.lines->switchText(
             way, isForward(way) ? InplaceTextLines::CaretAt::Start : InplaceTextLines::CaretAt::End);
}

void InplaceKeyboard::moveCharacter(CaretWay way) {
  TextEditor& model = *session_.model;
  const bool wasEmpty = model.isSelectionEmpty(), isExtending = vredIsPressShift();
  const auto [start, end] = std::minmax(model.anchor(), model.active());
  const TextEditorLocation from = model.active();
  // Taken before the caret moves, since the test for leaving the cell below needs to know where
  // the key was pressed.
  const bool isAtEnd = isForward(way) ? !from.hasNext() : !from.isNotAtStart();
  if (moveToOtherText(way, isAtEnd)) return;
  // Without Shift a selection only collapses to its end on the side of the key, with no further
  // step.
  if (!wasEmpty && !isExtending) return moveCaret(skipListLabel(isForward(way) ? end : start, way));

  TextEditorLocation to = isForward(way) ? from.next(isExtending ? LineEnds::Skip : LineEnds::Stop)
                                         : from.previous(LineEnds::Stop);
  to = skipFieldContinuation(to, way);
  if (vredIsPressCtrl()) to = moveToWordStop(to, way);
  moveCaret(skipListLabel(to, way));
  if (isAtEnd && wasEmpty && !isExtending && session_.isInTable())
    moveToOtherCell(session_, isForward(way) ? VK_RIGHT : VK_LEFT);
}

void InplaceKeyboard::moveLine(CaretWay way) {
  TextEditor& model = *session_.model;
  const bool wasEmpty = model.isSelectionEmpty(), isExtending = vredIsPressShift();
  const auto [start, end] = std::minmax(model.anchor(), model.active());
  const int lastParagraph = isForward(way) ? model.paragraphCount() - 1 : 0;
  if (moveToOtherText(way, model.anchor().paragraph == lastParagraph)) return;
  const TextEditorLocation from = isExtending ? model.active() : isForward(way) ? end : start;
  const TextEditorLocation to = isForward(way) ? from.lineDown() : from.lineUp();
  // The way is On even for Up: a caret that lands in a label goes behind it, whereas Back would
  // send it on to the paragraph above.
  moveCaret(skipListLabel(skipFieldContinuation(to, way), CaretWay::On));
  // The same place again means that there was no line to go to, so in a table the key leaves the
  // cell.
  if (to == from && wasEmpty && !isExtending && session_.isInTable())
    moveToOtherCell(session_, isForward(way) ? VK_DOWN : VK_UP);
}

void InplaceKeyboard::movePage(CaretWay way) {
  TextEditor& model = *session_.model;
  const TextEditorLocation from =
      vredIsPressShift() ? model.active() : std::min(model.anchor(), model.active());
  const TextEditorLocation to = isForward(way) ? from.pageDown() : from.pageUp();
  moveCaret(skipListLabel(skipFieldContinuation(to, way), CaretWay::On));
}

void InplaceKeyboard::moveToLineEnd(CaretWay way) {
  TextEditor& model = *session_.model;
  const auto [start, end] = std::minmax(model.anchor(), model.active());
  const bool isCollapsing = !model.isSelectionEmpty() && !vredIsPressShift();
  // A selection that collapses is measured from its end on the side of the key, so End goes by the
  // line where the selection ends and Home by the one where it starts.
  TextEditorLocation to = !isCollapsing ? model.active() : isForward(way) ? end : start;
  if (vredIsPressCtrl()) to = isForward(way) ? model.lastParagraphEnd() : model.startLocation();
  if (isForward(way)) {
    const bool isOnLastLine = to.line + 1 == to.getParagraph()->lines.count();
    // The bool counts as 1: with 5 fragments the caret goes to 4 on the last line, but to 5 on a
    // line that wraps.
    to.fragment = to.getLine()->fragmentCount() - isOnLastLine;  // before the paragraph's end mark
  } else {
    to.fragment = 0;
  }
  const TextEditorFragment* fragment = to.getFragment();
  if (fragment && fragment->kind() == TextEditorFragment::kFieldContinuation)
    to = skipFieldContinuation(to, way);
  moveCaret(skipListLabel(to, CaretWay::On));
}
