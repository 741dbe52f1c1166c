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
  if (side == TextSide::Start) return {side, 0, location.charOffset(side)};
  const PlaceInParagraph place(location);
  return {side, session_.model->paragraphCount() - place.paragraph, place.offset};
}

TextEditorLocation InplaceUndoScope::locationOf(const Place& place) const {
  const TextEditor& model = *session_.model;
  TextEditorLocation location(model);
  if (place.side == TextSide::Start) {
    location.setCharOffset(place.characters, place.side);
    return location;
  }
  PlaceInParagraph kept(location);
  kept.paragraph = std::max(model.paragraphCount() - place.paragraphs, 0);
  kept.offset = place.characters;
  return kept.in(model);
}

InplaceUndoScope::~InplaceUndoScope() {
  session_.updateSuspended = wasSuspended_;
  const TextEditorLocation anchor = locationOf(anchor_), active = locationOf(active_);
  if (quicklyRedrawn_) {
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
  for (Place* place : {&anchor_, &active_})
    if (place->side == TextSide::End) place->characters -= characters;
}
