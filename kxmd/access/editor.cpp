#include "access/editor.h"

#include "kxbase/registry.h"
#include "kxcore/main_thread.h"

KxEditor* hostEditor() { return KxEditor::cast(kxrxSysRegistry()->at(L"KxEditor")); }

namespace {

KxArray<KxEditorReactor*> listedReactors(KxEditor& editor) {
  const std::lock_guard<KxMutex> lock(editor.reactorLock());
  return editor.reactorList();
}

}  // namespace

void notifyEditorReactors(const std::function<void(KxEditorReactor&)>& notify) {
  KxEditor* editor = hostEditor();
  if (!editor) return;
  for (KxEditorReactor* reactor : listedReactors(*editor)) {
    if (!listedReactors(*editor).contains(reactor) || !reactor->isKindOf(KxEditorReactor::desc())) continue;
    std::function<void()> call = [&] { notify(*reactor); };
    kxExecuteMainThreadAction([](void* data) { (*static_cast<std::function<void()>*>(data))(); }, &call,
                              true);
  }
}
