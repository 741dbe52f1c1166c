#include "utility/object_isolation.h"

#include <algorithm>

#include "access/current_document.h"
#include "access/local_message.h"
#include "access/owned.h"
#include "access/selected_objects.h"
#include "kxbase/status.h"
#include "kxcore/documents.h"
#include "kxcore/print.h"
#include "kxdb/database.h"
#include "utility/isolation_run.h"

namespace {

bool select(SelectionSet& chosen) { return kxedSSGet(L"", nullptr, nullptr, nullptr, chosen.name) == RTNORM; }

// On the paper there must be more to look at than the frames of viewports.
bool hasMoreThanViewports(const KxDbDatabase& drawing, const KxGdsName& set) {
  const PaperFrames frames(drawing);
  const KxArray<KxDbObjectId> ids = objectsOf(set);
  return std::any_of(ids.begin(), ids.end(), [&](KxDbObjectId id) {
    const KxDbObjectPointer<KxDbEntity> entity(id);
    return entity && !frames.isViewportOrClipBoundary(*entity);
  });
}

}  // namespace

void cmdIsolateObjects() {
  KxDbDatabase* drawing = currentDrawing();
  SelectionSet chosen, others;
  if (!drawing || !select(chosen)) return;
  if (isOnPaper(*drawing) && !hasMoreThanViewports(*drawing, chosen.name)) return;
  if (kxedSSGet(L"ALL:C", nullptr, nullptr, nullptr, others.name) != RTNORM) return;
  int length = 0;
  kxedSSLength(chosen.name, length);
  for (int i = 0; i < length; ++i) {
    KxGdsName name;
    if (kxedSSName(chosen.name, i, name) == RTNORM) kxedSSDel(name, others.name);
  }
  IsolationRun(drawing).hideSelection(others.name);
}

void cmdHideObjects() {
  KxDbDatabase* drawing = currentDrawing();
  SelectionSet chosen;
  if (drawing && select(chosen)) IsolationRun(drawing).hideSelection(chosen.name);
}

void cmdUnisolateObjects() {
  const int shown = IsolationRun(currentDrawing()).unisolateAll();
  if (shown < 1)
    kxedPrompt(messageText(33721, L"\n没有要取消隔离的对象。"));
  else
    kxedPrompt(KxString().format(messageText(33720, L"\n取消 %d 个对象的隔离。"), shown));
}
