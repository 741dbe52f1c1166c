#include "text/editor/undo_scope.h"

#include <utility>

#include "text/editor/find_replace.h"
#include "text/editor/session.h"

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
  anchor_ = (keeps == Around ? first : session.model->anchor()).charOffset(sides.anchor);
  active_ = (keeps == Around ? last : session.model->active()).charOffset(sides.active);
}

InplaceUndoScope::~InplaceUndoScope() {
  session_.updateSuspended = wasSuspended_;
  const Counted sides = sidesOf(keeps_);
  TextEditorLocation anchor(*session_.model), active(*session_.model);
  anchor.setCharOffset(anchor_, sides.anchor);
  active.setCharOffset(active_, sides.active);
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
  const Counted sides = sidesOf(keeps_);
  if (sides.anchor == TextSide::End) anchor_ -= characters;
  if (sides.active == TextSide::End) active_ -= characters;
}
