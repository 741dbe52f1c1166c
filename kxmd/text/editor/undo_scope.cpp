/*
 * Carries the selection over a change that may rebuild paragraphs and lines. The constructor turns
 * both ends into counts of characters, from the start or from the end of the text, and suspends
 * updates. The change is made while the object lives. The destructor lifts the suspension, finds
 * the places again from the counts, and sets the selection with as much notice as shown_ asks for.
 */
#include "text/editor/undo_scope.h"

#include <utility>

#include "text/editor/find_replace.h"
#include "text/editor/session.h"
#include "text/model/selection_offsets_guard.h"

namespace {

struct Counted {
  TextSide anchor;
  TextSide active;
};

// Each end is counted from the side that the change leaves alone. With Around, whatever is
// inserted between the two ends is selected afterwards.
Counted sidesOf(InplaceUndoScope::Keeps keeps) {
  switch (keeps) {
    case InplaceUndoScope::FromStart:
      return {TextSide::Start, TextSide::Start};
    case InplaceUndoScope::FromEnd:
      return {TextSide::End, TextSide::End};
    default:
      return {TextSide::Start, TextSide::End};
  }
}

// With its end, but without its list label.
int charactersIn(const TextEditor& model, int paragraph) {
  // The offset counts back from the end of the paragraph, so at the start it is the length. The
  // one added is the paragraph's end.
  return PlaceInParagraph(model.paragraphStartLocation(paragraph)).offset + 1;
}

// List labels may get longer, and a dimension's line may part paragraphs anew: neither moves the place.
int charactersBehind(const TextEditorLocation& location) {
  const TextEditor& model = *location.owner;
  // A location inside the list label would count more than the whole paragraph, so it is held at
  // the first character behind the label. In the paragraphs abcd and xy, a place behind b has 2 +
  // 3 = 5 characters behind it.
  int count = std::min(PlaceInParagraph(location).offset, charactersIn(model, location.paragraph) - 1);
  for (int i = location.paragraph + 1; i < model.paragraphCount(); ++i) count += charactersIn(model, i);
  return count;
}

TextEditorLocation placeBefore(const TextEditor& model, int characters) {
  int paragraph = model.paragraphCount() - 1;
  for (; paragraph > 0; --paragraph) {
    const int own = charactersIn(model, paragraph);
    // The reverse of charactersBehind: 5 in abcd and xy is not below the 3 of the last paragraph,
    // so 2 are left for the first, which is behind b. Exactly 3 leads to the end of the first
    // paragraph.
    if (characters < own) break;
    characters -= own;
  }
  PlaceInParagraph place(TextEditorLocation(model, paragraph));
  place.offset = characters;
  return place.in(model);
}

}  // namespace

InplaceUndoScope::InplaceUndoScope(InplaceSession& session, Keeps keeps, bool syncAttributes)
    : session_(session),
      keeps_(keeps),
      syncAttributes_(syncAttributes),
      wasSuspended_(std::exchange(session.updateSuspended, true)) {
  const auto [first, last] = std::minmax(session.model->anchor(), session.model->active());
  const Counted sides = sidesOf(keeps);
  anchor_ = placeOf(keeps == Around ? first : session.model->anchor(), sides.anchor);
  active_ = placeOf(keeps == Around ? last : session.model->active(), sides.active);
}

InplaceUndoScope::Place InplaceUndoScope::placeOf(const TextEditorLocation& location, TextSide side) const {
  return {side, side == TextSide::Start ? location.charOffset(side) : charactersBehind(location)};
}

TextEditorLocation InplaceUndoScope::locationOf(const Place& place) const {
  const TextEditor& model = *session_.model;
  TextEditorLocation location(model);
  // Without a loaded text there are no paragraphs to count in.
  if (!model.isLoaded()) return location;
  if (place.side == TextSide::End) return placeBefore(model, place.characters);
  location.setCharOffset(place.characters, place.side);
  return location;
}

InplaceUndoScope::~InplaceUndoScope() {
  // Puts back what was there before. A scope within another one therefore leaves updates suspended
  // until the outer one ends.
  session_.updateSuspended = wasSuspended_;
  const TextEditorLocation anchor = locationOf(anchor_), active = locationOf(active_);
  // An unseen change touches the selection only where it has really moved.
  if (shown_ == Shown::Nothing) {
    if (anchor != session_.model->anchor() || active != session_.model->active())
      session_.model->setSelectionRange(anchor, active);
  } else if (shown_ == Shown::Text) {
    session_.model->setSelectionRange(anchor, active);
    session_.notifyObservers(kEverythingChanged);
    session_.findReplace->reset();
    session_.display.followCaret();
  } else {
    session_.model->setSelectionRange(
        anchor, active,
        syncAttributes_ ? SelectionNotice::RefreshAndSyncAttributes : SelectionNotice::Refresh);
  }
}

void InplaceUndoScope::removedBehind(int characters) {
  // Places counted from the start don't depend on what is behind them. With 10 characters behind
  // the selection and 3 of them removed, 7 remain.
  for (Place* place : {&anchor_, &active_})
    if (place->side == TextSide::End) place->characters -= characters;
}
