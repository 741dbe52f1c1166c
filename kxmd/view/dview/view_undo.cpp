/*
 * Copies the camera, lens and render mode of a view into an undo entry, and writes an entry back
 * before the surface is drawn anew.
 */
#include "view/dview/view_undo.h"

#include "access/host_view.h"

void pushViewUndo(ViewUndoStack& stack, const KxGsView& view, ViewUndoKind kind) {
  // A view of another class stores mode 0, which restoring then skips.
  const auto* extended = dynamic_cast<const KxGsViewEx*>(&view);
  stack.push_back({kind, ViewCamera(view), view.lens(), extended ? extended->mode() : 0});
}

void restoreViewUndo(KxGsView& view, const ViewUndoEntry& entry) {
  entry.camera.applyTo(view);
  view.setLens(entry.lens);
  if (auto* extended = dynamic_cast<KxGsViewEx*>(&view)) extended->setMode(entry.renderMode);
  refreshAfterViewChange();
}

void refreshAfterViewChange() {
  IKstxDrawingSurface* surface = surfaceOf(currentDrawingView());
  if (surface && !surface->displayModeFlag()) surface->refresh(nullptr, true);
}
