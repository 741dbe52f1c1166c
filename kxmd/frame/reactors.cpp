#include "frame/reactors.h"
#include "frame/variables.h"

#include "frame/host_access.h"
#include "kxbase/registry.h"
#include "kxcore/documents.h"
#include "kxcore/fonts.h"
#include "kxcore/main_thread.h"
#include "text/characters.h"

namespace {
CSysVarReactor* systemVariableReactor = nullptr;
}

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

CUcsMonitor::~CUcsMonitor() {
  if (KxEditor* editor = hostEditor()) editor->removeReactor(this);
}

void CUcsMonitor::systemVariableChanged(const wchar_t* name, bool success) {
  CVrDocContext* context = documentViewContext();
  if (!context || !success || !text::equalNoCase(name, L"UCSNAME")) return;
  if (CVrNamedData* data = context->namedData()) data->setObjectId(L"last text object", KxDbObjectId());
}

void installUcsMonitor() {
  auto* monitor = new CUcsMonitor;
  if (KxEditor* editor = hostEditor()) editor->addReactor(monitor);
  CVrSystem::instance()->vrNamedObjects()->add(L"CUcsMonitor", monitor);
}

void CSysVarReactor::systemVariableChanged(const wchar_t* name, bool) {
  if (!text::equalNoCase(name, L"FONTALT")) return;
  const KxString alternateFont = textVariable(name).value_or(KxString());
  KxString fontFile;
  kxrxGetFontFilename(alternateFont, fontFile);
  kxdbSetFontTableData(alternateFont, fontFile);
}

void installSystemVariableReactor() {
  systemVariableReactor = new CSysVarReactor;
  if (KxEditor* editor = hostEditor()) editor->addReactor(systemVariableReactor);
}

void withdrawSystemVariableReactor() {
  if (!systemVariableReactor) return;
  if (KxEditor* editor = hostEditor()) editor->removeReactor(systemVariableReactor);
  delete systemVariableReactor;
  systemVariableReactor = nullptr;
}
