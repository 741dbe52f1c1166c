#include "view/dview/view_undo.h"

#include "access/host_view.h"

KxGsView::Projection projectionOf(const KxGsView& view) {
  return view.isPerspective() ? KxGsView::kPerspective : KxGsView::kParallel;
}

void pushViewUndo(ViewUndoStack& stack, const KxGsView& view, ViewUndoKind kind) {
  const auto* extended = dynamic_cast<const KxGsViewEx*>(&view);
  stack.push_back({kind, view.position(), view.target(), view.upVector(), view.fieldWidth(),
                   view.fieldHeight(), projectionOf(view), view.lens(), extended ? extended->mode() : 0});
}

void restoreViewUndo(KxGsView& view, const ViewUndoEntry& entry) {
  view.setView(entry.position, entry.target, entry.upVector, entry.fieldWidth, entry.fieldHeight,
               entry.projection);
  view.setLens(entry.lens);
  if (auto* extended = dynamic_cast<KxGsViewEx*>(&view)) extended->setMode(entry.renderMode);
  refreshAfterViewChange();
}

void refreshAfterViewChange() {
  IKstxDrawingSurface* surface = surfaceOf(currentDrawingView());
  if (surface && !surface->displayModeFlag()) surface->refresh(nullptr, true);
}
