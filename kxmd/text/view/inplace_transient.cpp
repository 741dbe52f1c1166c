/*
 * Hands the drawables of an edit to the view's surface and shows them anew after a change. The
 * object puts itself on the surface too: its own draw call paints nothing but sets a flag, from
 * which refresh() learns that the view has drawn since the last time. Without a surface nothing is
 * shown.
 */
#include "text/view/inplace_transient.h"

#include "kxcore/drawing_view.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"

namespace {

constexpr int kFirstGroup = 30;  // of what an edit shows, by layers

bool isEditedText(std::size_t slot) {
  return slot == static_cast<std::size_t>(InplaceSlot::Texts) ||
         slot == static_cast<std::size_t>(InplaceSlot::Text);
}

}  // namespace

InplaceTransient::InplaceTransient(InplaceSession& owner) : TransientObject(owner) {
  if (surface) surface->addTransient(this, kFirstGroup, 1);
}

InplaceTransient::~InplaceTransient() {
  // The surface was given plain pointers, so the drawables come off it before they are deleted.
  eraseAll();
  for (auto& member : members_) member.reset();
}

void InplaceTransient::setDrawable(InplaceSlot slot, std::unique_ptr<TransientObject> drawable) {
  members_[static_cast<std::size_t>(slot)] = std::move(drawable);
}

// A drawable of layer kind 4 goes to layer 34 by updateAll() and to layer 4 by refresh().
void InplaceTransient::show(int firstLayer) {
  if (!surface) return;
  for (std::size_t slot = 0; slot < members_.size(); ++slot)
    if (TransientObject* member = members_[slot].get())
      surface->addTransient(member, firstLayer + member->layerKind(),
                            isEditedText(slot) ? session.editor.drawTextFlag() : true);
}

void InplaceTransient::updateAll() { show(kFirstGroup); }

void InplaceTransient::eraseAll() {
  if (!surface) return;
  for (const auto& member : members_)
    if (member) surface->removeTransient(member.get(), 0);
}

void InplaceTransient::refresh() {
  if (!surface) return;
  // Cleared before anything is drawn, so that a draw call that arrives further down counts for the
  // next refresh.
  const bool wasDrawn = std::exchange(wasDrawn_, false);
  if (wasDrawn) {
    eraseAll();
    if (!surface->hasPendingRedraw()) surface->update();
  }
  surface->beginTransients();
  if (!surface->hasPendingRedraw()) show(0);
  surface->endTransients();
  if (!wasDrawn) return;
  updateAll();
  if (surface->hasPendingRedraw()) surface->update();
}

void InplaceTransient::subViewportDraw(KxGiViewportDraw*) { wasDrawn_ = true; }
