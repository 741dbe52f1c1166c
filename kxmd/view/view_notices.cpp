#include "view/view_notices.h"

#include "access/editor.h"
#include "kxbase/string.h"

namespace {

constexpr int kNoValue = 1, kText = 7, kChain = 12;

// Whoever gets the notice may put a value of its own in; that is given back here.
void notify(CVrInputCenter& view, KxEdInputNotice notice) {
  view.notifyInput(notice);
  if (notice.kind == kText) kxutDelBuffer(notice.value.text);
  if (notice.kind == kChain) kxutRelRb(notice.value.next);
}

}  // namespace

void notifyViewChanged() {
  notifyEditorReactors([](KxEditorReactor& reactor) { reactor.onViewChanged(); });
}

void notifyCursorMoved(CVrInputCenter& view, const KxGePoint3d& point) {
  notify(view, {kInputMoved, kInputPoint, {.type = RT3DPOINT, .point = point}});
}

void notifyPainted(CVrInputCenter& view) {
  constexpr int kPainted = 14;
  notify(view, {kPainted, kNoValue, {.type = RTVOID}});
}
