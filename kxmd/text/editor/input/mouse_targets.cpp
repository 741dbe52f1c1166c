/*
 * Answers what lies under a point in text coordinates: a mark, a part of the ruler or an edge of
 * the frame. Each query looks its drawable up in a slot of the session's transient and finds
 * nothing when the transient or the drawable is absent, so callers can ask at any time.
 */
#include "text/editor/input/mouse_targets.h"

#include "text/editor/session.h"
#include "text/view/icon_mark.h"
#include "text/view/inplace_transient.h"

namespace {

constexpr InplaceSlot kMarks[] = {InplaceSlot::AutoNumberControl, InplaceSlot::StackControl};

template <typename Drawable>
Drawable* find(const InplaceSession& session, InplaceSlot slot) {
  return session.transient ? session.transient->find<Drawable>(slot) : nullptr;
}

}  // namespace

InplaceRuler* rulerOf(const InplaceSession& session) {
  return find<InplaceRuler>(session, InplaceSlot::Ruler);
}

std::optional<InplaceRuler::Part> rulerPartAt(const InplaceSession& session, const KxGePoint3d& at) {
  const InplaceRuler* ruler = rulerOf(session);
  return ruler ? ruler->hitTest(at.x, at.y) : std::nullopt;
}

std::optional<FrameEdge> edgeAt(const InplaceSession& session, const KxGePoint3d& at) {
  const auto* frame = find<InplaceFrame>(session, InplaceSlot::Frame);
  return frame ? frame->edgeAt(at) : std::nullopt;
}

bool isOnAnyMark(const InplaceSession& session, const KxGePoint3d& at) {
  return std::any_of(std::begin(kMarks), std::end(kMarks), [&](InplaceSlot slot) {
    const auto* mark = find<InplaceIconMark>(session, slot);
    return mark && mark->hitTest(at.x, at.y);
  });
}

bool heatMarks(const InplaceSession& session, const KxGePoint3d& at) {
  bool isChanged = false;
  for (const InplaceSlot slot : kMarks)
    if (auto* mark = find<InplaceIconMark>(session, slot)) {
      // Stores the new heat and compares it with the old. The loop doesn't stop at the first
      // change, so one move can cool one mark and heat the other.
      const bool wasHot = std::exchange(mark->isHot, mark->hitTest(at.x, at.y));
      isChanged = isChanged || wasHot != mark->isHot;
    }
  return isChanged;
}
