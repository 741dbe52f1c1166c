/*
 * Joins the drawings to the rest of the host through callbacks: the end of a deep clone goes to
 * the editor's reactors, and notices of new layers to a callback that is registered by name.
 */
#include "host/kxcore/drawing_notices.h"

#include "host/host.h"
#include "host/kxcore/editor.h"
#include "host/kxcore/system.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/new_layers.h"

void connectDrawings(Host& host) {
  host.drawings.settings = &host.variables;
  host.drawings.afterCopying = [&host](KxDbIdMapping& copies) {
    host.editor.reactors.walk([&](KxEditorReactor* reactor) { reactor->onDeepCloneEnd(copies); });
  };
  NamedCallbacks& callbacks = host.system.namedCallbacks;
  // The function is looked up at each notice, so one that is registered later is still reached,
  // and without one nothing happens.
  host.drawings.onNewLayers = [&callbacks] {
    if (const auto tell = callbacks.function(L"key_LayerNotify")) tell();
  };
  // The plus makes a plain function pointer of the lambda, since a closure can't go through the
  // reinterpret_cast below.
  const auto hasNewLayers = +[](int, int) { return workingDrawingHasNewLayers(); };
  callbacks.setFunction(L"key_ReconciledLayer", reinterpret_cast<CVrNamedCallbacks::Function>(hasNewLayers));
}
