/*
 * Puts the current view into the drawing mode that goes with a visual style. A style of type 1,
 * for one, gives mode 5, and a type without a case gives 0.
 */
#include "host/host.h"
#include "kxdb/visual_style.h"

namespace {

// The mode in which a view draws the style.
int drawingMode(int type) {
  switch (type) {
    case 0:
      return 3;
    case 1:
      return 5;
    case 6:
      return 2;
    default:
      return 0;
  }
}

}  // namespace

Kstx::ErrorStatus kxdbSetViewportVisualStyle(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbVisualStyle> style(id);
  Document* document = Host::current().documents.current();
  // A style that can't be opened is reported before a missing document.
  if (!style || !document) return style ? Kstx::eNoDocument : style.status();
  document->view.surface.currentView().setMode(drawingMode(style->type()));
  return Kstx::eOk;
}
