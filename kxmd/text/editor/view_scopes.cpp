/*
 * Both scopes pair a call in the constructor with its counterpart in the destructor, and do
 * nothing where their view or surface is null.
 */
#include "text/editor/view_scopes.h"

#include "access/host_view.h"
#include "text/view/input_session.h"

namespace {
constexpr int kNormalMode = 0, kEditingMode = 7;
}

ViewEditingMode::ViewEditingMode() : view_(currentDrawingView()) {
  if (!view_) return;
  view_->setInteractionMode(kEditingMode);
  IKstxDrawingSurface* surface = surfaceOf(view_);
  if (surface && surface->hasPendingRedraw()) surface->update();
}

ViewEditingMode::~ViewEditingMode() {
  if (view_) view_->setInteractionMode(kNormalMode);
}

// A view with its own input leaves the pointer null, so the destructor begins no transients
// either.
VisibleChanges::VisibleChanges() : surface_(viewHasOwnInput() ? nullptr : surfaceOf(currentDrawingView())) {
  if (surface_) surface_->endTransients();
}

VisibleChanges::~VisibleChanges() {
  if (surface_) surface_->beginTransients();
}
