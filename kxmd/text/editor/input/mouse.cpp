/*
 * Turns mouse messages into selections, moved text, drags of the ruler or frame, menus and the end
 * of the edit. A press finds its target and sets state_, moves act by that state, and the release
 * or endMouseOperation brings it back to Idle. Selecting and moving text hold the mouse capture,
 * so their release arrives from outside the view too. The selection itself lives in the model; the
 * state only says what the next move or release does to it.
 */
#include "text/editor/input/mouse.h"

#include "access/cursors.h"
#include "access/variables.h"
#include "kxcore/input_state.h"
#include "text/editor/command_numbers.h"
#include "text/editor/commands/context_menu.h"
#include "text/editor/content_width.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/input/caret_steps.h"
#include "text/editor/input/drag.h"
#include "text/editor/input/mouse_targets.h"
#include "text/editor/session.h"
#include "text/editor/spelling.h"
#include "text/editor/text_lines.h"
#include "text/editor/unit_range.h"
#include "text/view/caret.h"
#include "text/view/inplace_transient.h"
#include "win/cursor.h"
#include "win/keys.h"
#include "win/modules.h"
#include "win/window.h"

namespace {

// Goes back to the start of a field and then on past a list label, so that text is dropped neither
// inside the one nor before the other.
TextEditorLocation atFieldStart(const TextEditorLocation& place) {
  return skipListLabel(skipFieldContinuation(place, CaretWay::Back), CaretWay::On);
}

void doubleClickRuler(InplaceSession& session, InplaceRuler::Part part) {
  using Part = InplaceRuler::Part;
  if (part == Part::TextWidth || part == Part::ColumnWidth)
    fitTextWidth(session);
  else if (part >= Part::TabStrip && part <= Part::RightIndent && part != Part::TabTypeBox &&
           session.kind != InplaceSession::Dimension)
    session.onCommand(TextCommand::EditParagraphs);
}

WordRange withoutLabel(const WordRange& range) {
  return {skipListLabel(range.start, CaretWay::On), skipListLabel(range.end, CaretWay::On)};
}

// At the end of a paragraph the word before it, and nothing at the label of a list item.
std::optional<WordRange> wordAround(double x, TextEditorLocation place) {
  const TextEditorLocation start = place.owner->paragraphStartLocation(place.paragraph);
  const bool hasLabel = start != TextEditorLocation(*place.owner, place.paragraph);
  const TextEditorFragment* first = start.getFragment();
  // Left of an item's first character the answer is an empty range behind the label, which places
  // the caret there instead of selecting a word.
  if (place < start || (hasLabel && place == start && first && x < first->x()))
    return WordRange{start, start};
  while (!place.getFragment() && place.isNotAtStart()) place = place.previous(LineEnds::Skip);
  const TextEditorLocation next = place.next(LineEnds::Skip);
  // Here the place is at the end of its paragraph or of the text, so the step back reaches the
  // last word. At the paragraph's start there is no word to step back to.
  if (next.paragraph != place.paragraph || next == place) {
    if (place == start) return std::nullopt;
    place = place.previous(LineEnds::Skip);
  }
  return findWordRange(place, WordSpaces::Include);
}

bool isEmptyText(const TextEditor& model) {
  // One fragment still counts as empty, since the place before a line's last fragment is taken as
  // its end, as in selectParagraph.
  return model.paragraphCount() <= 1 && model.startLocation().getParagraph()->lines.count() <= 1 &&
         model.startLocation().getLine()->fragmentCount() <= 1;
}

}  // namespace

InplaceMouse::InplaceMouse(InplaceSession& session) : session_(session) {}
// Defined here because the header only declares InplaceDrag, and the unique_ptr needs the whole
// type to delete it.
InplaceMouse::~InplaceMouse() = default;

std::optional<TextEditorLocation> InplaceMouse::placeAt(const KxGePoint3d& at) const {
  return session_.model->locationFromPoint(at.x, at.y);
}

bool InplaceMouse::isInSelection(const TextEditorLocation& place) const {
  const auto [start, end] = std::minmax(session_.model->anchor(), session_.model->active());
  // The end is outside, so an empty selection contains no place.
  return start <= place && place < end;
}

void InplaceMouse::begin(State state) {
  state_ = state;
  SetCapture(session_.drawingView);
}

void InplaceMouse::begin(std::unique_ptr<InplaceDrag> drag) {
  drag_ = std::move(drag);
  // Without a drag the state stays as it was: onMouseMove and setCursorShape use drag_ unchecked
  // while Dragging.
  if (drag_) state_ = State::Dragging;
}

bool InplaceMouse::onLButtonDown(int x, int y, bool tripleClick) {
  // The release of an earlier press may never have come; its operation ends before a new one
  // starts.
  if (state_ != State::Idle) endMouseOperation();
  press(x, y, tripleClick);
  session_.updateAutoNumberControl();
  checkSpellingAroundCaret(session_);
  return true;
}

// The first target hit wins, from marks through ruler and frame edges to the text. cursorAt asks
// in the same order, so the cursor fits what a press would do; keep the two in step.
void InplaceMouse::press(int x, int y, bool tripleClick) {
  const KxGePoint3d at = session_.display.screenToText(x, y);
  if (isOnAnyMark(session_, at)) {
    POINT screen{x, y};
    ClientToScreen(session_.drawingView, &screen);
    return showContextMenu(session_, screen, false);
  }
  if (const auto part = rulerPartAt(session_, at))
    return begin(beginRulerDrag(session_, *rulerOf(session_), *part, at));
  if (const auto edge = edgeAt(session_, at)) return begin(beginEdgeDrag(session_, *edge, at));
  if (session_.model->isPointInColumns(at)) return pressInText(at, tripleClick);
  pressOutside(x, y);
}

void InplaceMouse::selectParagraph() {
  TextEditor& model = *session_.model;
  const int paragraph = model.anchor().paragraph;
  const auto& lines = model.paragraphAt(paragraph)->lines;
  const TextEditorLocation end(model, paragraph, lines.count() - 1, lines.last()->fragmentCount() - 1);
  model.setSelectionRange(model.paragraphStartLocation(paragraph), skipListLabel(end, CaretWay::On),
                          SelectionNotice::RefreshAndSyncAttributes);
}

void InplaceMouse::pressInText(const KxGePoint3d& at, bool tripleClick) {
  TextEditor& model = *session_.model;
  const auto place = placeAt(at);
  if (!place) return;
  session_.undoStack->endRun();
  // The double click before has normally selected a word, which the third press widens to the
  // paragraph. This has to come before the test for a press into the selection, which would start
  // moving that word.
  if (tripleClick && !model.isSelectionEmpty()) {
    selectParagraph();
    return begin(State::Selecting);
  }
  if (!model.isSelectionEmpty() && isInSelection(*place)) return begin(State::MovingText);
  const auto [start, end] = withoutLabel(unitRangeAt(at.x, *place));
  if (vredIsPressShift())
    return model.setSelectionRange(model.anchor(), end > model.anchor() ? end : start,
                                   SelectionNotice::RefreshAndSyncAttributes);
  // In an empty text the caret is already where it would go, and setting it again would sync the
  // attributes once more.
  const bool isThere =
      start == end && model.isSelectionEmpty() && model.anchor() == start && isEmptyText(model);
  if (!isThere) model.setSelectionRange(start, end, SelectionNotice::RefreshAndSyncAttributes);
  unitPressed_ = start != end;
  begin(State::Selecting);
}

void InplaceMouse::pressOutside(int x, int y) {
  session_.editor.setExitKey(-1);
  if (session_.kind == InplaceSession::SingleLine) {
    if (session_.lines->isTextEntry && integerVariable(L"TEXTED") != 0) return session_.lines->click(x, y);
    const KxGePoint3d at = session_.display.screenToWorld(x, y);
    // The first handler that takes the click keeps the edit from being finished here; the others
    // aren't asked.
    for (TextEditHandler* handler : session_.editor.editHandlers())
      if (handler->clickedOutside(session_.editor, at)) return;
  }
  session_.finishEdit(InplaceSession::kClickedOutside, true, true);
}

// With a field or a stack pressed, that stays selected on whichever side the mouse is.
void InplaceMouse::extendSelection(const KxGePoint3d& at) {
  TextEditor& model = *session_.model;
  const auto under = placeAt(at);
  if (!under || *under == model.active()) return;
  TextEditorLocation anchor = model.anchor(), active = *under;
  const bool isForward = model.active() >= anchor;
  if (unitPressed_ && isForward && active == anchor) active = active.next(LineEnds::Stop);
  // When the mouse crosses the anchor, the anchor moves to the unit's other end. For a field from
  // 4 to 5, anchored at 4, a move to 2 puts the anchor at 5, so 5 back to 2 still holds the field.
  // Coming back to 7 returns it to 4.
  const bool turnsRound = unitPressed_ && (isForward ? active < anchor : active >= anchor);
  const CaretWay way = active >= anchor ? CaretWay::On : CaretWay::Back;
  if (turnsRound) {
    anchor = isForward ? anchor.next(LineEnds::Stop) : anchor.previous(LineEnds::Stop);
    anchor =
        skipListLabel(skipFieldContinuation(anchor, isForward ? CaretWay::On : CaretWay::Back), CaretWay::On);
  }
  model.setSelectionRange(anchor, skipListLabel(skipFieldContinuation(active, way), CaretWay::On),
                          SelectionNotice::RefreshAndSyncAttributes);
}

void InplaceMouse::showDropPoint(const KxGePoint3d& at) {
  InplaceCaret* caret = caretOf(session_);
  const auto place = placeAt(at);
  if (!caret || !place) return;
  caret->dropLocation = atFieldStart(*place);
  // Over the selection itself no drop point shows, and endMouseOperation then has nothing to drop.
  session_.transient->caretPhase =
      isInSelection(caret->dropLocation) ? CaretPhase::Hidden : CaretPhase::DropPoint;
  session_.redraw(false);
}

bool InplaceMouse::onMouseMove(int x, int y) {
  // Windows also sends move messages when the mouse has stayed put; those would only repeat the
  // work.
  if (lastMove_ && lastMove_->x == x && lastMove_->y == y) return true;
  lastMove_ = POINT{x, y};
  const KxGePoint3d at = session_.display.screenToText(x, y);
  if (heatMarks(session_, at)) session_.redraw(false);
  if (state_ == State::Selecting) extendSelection(at);
  if (state_ == State::MovingText) showDropPoint(at);
  if (state_ == State::Dragging) drag_->move(at);
  for (TextEditHandler* handler : session_.editor.editHandlers())
    handler->mouseMoved(session_.editor, session_.display.screenToWorld(x, y));
  return true;
}

bool InplaceMouse::dropSelection(const TextEditorLocation& at, bool copies) {
  // The entry has to stand before the text changes; if the drop fails it is taken back, so that no
  // undo step without effect remains.
  session_.undoStack->push(InplaceUndo::Drop);
  if (!session_.model->dropSelection(at, copies, session_.kind == InplaceSession::Dimension)) {
    session_.undoStack->takeBack();
    return false;
  }
  endFormatCopy(session_);
  return true;
}

// A click into the selection without a drag places the caret.
void InplaceMouse::dropText(const KxGePoint3d& at) {
  // Hidden before anything else: onLButtonUp calls endMouseOperation next, which would drop the
  // text a second time if the phase were still DropPoint.
  session_.transient->caretPhase = CaretPhase::Hidden;
  session_.redraw(false);
  const auto under = placeAt(at);
  if (!under) return;
  if (dropSelection(atFieldStart(*under), vredIsPressCtrl()) || vredIsPressShift()) return;
  const WordRange unit = withoutLabel(unitRangeAt(at.x, *under));
  session_.model->setSelectionRange(unit.start, unit.end, SelectionNotice::RefreshAndSyncAttributes);
}

bool InplaceMouse::onLButtonUp(int x, int y) {
  if (GetCapture() == session_.drawingView) {
    if (state_ == State::MovingText) dropText(session_.display.screenToText(x, y));
    if (state_ == State::Selecting && isCopyingFormat(session_)) applyCopiedFormat(session_);
  }
  if (state_ != State::Idle) endMouseOperation();
  session_.updateAutoNumberControl();
  return true;
}

void InplaceMouse::endMouseOperation() {
  // The state is Idle before the rest runs, as ReleaseCapture sends a message of its own and may
  // lead back here.
  const State state = std::exchange(state_, State::Idle);
  unitPressed_ = false;
  // An interrupted move still drops the text at the last point shown, and always as a move, not a
  // copy. InplaceSession::endPendingInput hides the drop point first to prevent that.
  if (state == State::MovingText && session_.transient &&
      session_.transient->caretPhase == CaretPhase::DropPoint) {
    session_.transient->caretPhase = CaretPhase::Hidden;
    session_.redraw(false);
    dropSelection(caretOf(session_)->dropLocation, false);
  }
  if (GetCapture() == session_.drawingView) ReleaseCapture();
  drag_.reset();
}

bool InplaceMouse::onLButtonDblClk(int x, int y) {
  TextEditor& model = *session_.model;
  const KxGePoint3d at = session_.display.screenToText(x, y);
  if (const auto part = rulerPartAt(session_, at)) return doubleClickRuler(session_, *part), true;
  if (!model.isPointInColumns(at)) return true;
  // The first click of the pair has already selected a field or stack under it, so the selection
  // tells what to edit.
  if (model.isSelectionSingleField()) return session_.onCommand(TextCommand::EditField), true;
  if (const TextEditorSelection* selection = model.selection(); selection && selection->isSingleStack())
    return session_.onCommand(TextCommand::EditStack), true;
  const auto place = placeAt(at);
  if (const auto word = place ? wordAround(at.x, *place) : std::nullopt) {
    model.setSelectionRange(word->start, word->end, SelectionNotice::RefreshAndSyncAttributes);
    begin(State::Selecting);
  }
  return true;
}

// On a mark the right button does nothing; a field under the mouse is selected for its menu.
bool InplaceMouse::onRButtonDown(int x, int y) {
  const KxGePoint3d at = session_.display.screenToText(x, y);
  if (isOnAnyMark(session_, at)) return true;
  if (const auto place = session_.model->isPointInColumns(at) ? placeAt(at) : std::nullopt) {
    const WordRange unit = unitRangeAt(at.x, *place);
    const TextEditorFragment* fragment = unit.start.getFragment();
    // Only a field changes the selection; otherwise it stays as it is for the menu to act on.
    if (unit.start != unit.end && fragment && fragment->isPartOfField()) {
      session_.undoStack->endRun();
      session_.model->setSelectionRange(unit.start, unit.end, SelectionNotice::RefreshAndSyncAttributes);
    }
  }
  POINT screen{x, y};
  ClientToScreen(session_.drawingView, &screen);
  showContextMenu(session_, screen, true);
  return true;
}

unsigned InplaceMouse::cursorAt(const KxGePoint3d& at) const {
  if (isOnAnyMark(session_, at)) return IDC_ARROW;
  if (const auto part = rulerPartAt(session_, at))
    return *part >= InplaceRuler::Part::ColumnWidth ? IDC_SIZEWE : IDC_ARROW;
  if (const auto edge = edgeAt(session_, at))
    return edge->kind == FrameEdge::Height ? IDC_SIZENS : IDC_SIZEWE;
  if (!session_.model->isPointInColumns(at)) return IDC_ARROW;
  if (const auto place = placeAt(at); place && isInSelection(*place)) return IDC_ARROW;
  return isCopyingFormat(session_) ? static_cast<unsigned>(kFormatCopyCursor) : IDC_IBEAM;
}

void InplaceMouse::setCursorShape() {
  unsigned cursor = IDC_IBEAM;
  if (state_ == State::Dragging) cursor = drag_->cursor();
  if (state_ == State::MovingText) cursor = IDC_ARROW;
  // Only an idle mouse gets its cursor from what lies under it; an operation keeps its own
  // wherever the mouse goes.
  if (POINT at; state_ == State::Idle && GetCursorPos(&at)) {
    ScreenToClient(session_.drawingView, &at);
    cursor = cursorAt(session_.display.screenToText(at.x, at.y));
  }
  const bool isOwn = cursor == static_cast<unsigned>(kFormatCopyCursor);
  // The format copy cursor is a resource of the kxmd module; the standard ones load with a null
  // module.
  SetCursor(LoadCursorW(isOwn ? GetModuleHandleW(L"kxmd") : nullptr, cursor));
}
