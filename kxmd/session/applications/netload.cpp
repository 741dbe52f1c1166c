#include "session/applications/netload.h"

#include "access/complain.h"
#include "access/host_access.h"
#include "access/local_message.h"
#include "access/variables.h"
#include "kstx/nav_dialog.h"
#include "kxbase/status.h"
#include "kxcore/applications.h"
#include "kxcore/documents.h"
#include "kxcore/paths.h"
#include "kxcore/prompts.h"
#include "kxcore/system.h"
#include "kxdb/services.h"
#include "win/dialog.h"

namespace {

constexpr const wchar_t* kCurrentName = L"g_appmodule_setcurname";

// Without a name nothing is loaded.
KxString askAssembly() {
  constexpr int kLongest = 259;
  KxString typed;
  if (kxedGetString(1, messageText(42963, L"程序集文件名: "), typed) != RTNORM || typed.length() > kLongest)
    return {};
  std::wstring_view name = typed.view();
  if (name.starts_with(L'"') && name.ends_with(L'"')) {
    const std::size_t first = name.find_first_not_of(L'"');
    name =
        first == std::wstring_view::npos ? L"" : name.substr(first, name.find_last_not_of(L'"') - first + 1);
  }
  if (name.empty()) return {};
  return kxutPathFindExtension(KxString(name)).isEmpty() ? KxString(name) + L".dll" : KxString(name);
}

KxString chooseAssembly() {
  CNavDataArray files;
  CNavFilter assemblies(L"*.dll");
  assemblies.SetDescription(messageText(42961, L".Net 程序集"));
  const CNavFilterArray filters{assemblies};
  CKxUiNavDialog dialog(files, filters);
  dialog.SetDialogName(L"NetLoadDialog");
  dialog.SetDefaultExtension(L"*.dll");
  dialog.SetDialogCaption(messageText(42962, L"选择.Net程序集"));
  dialog.SetPreviewHidden(true);
  dialog.SetReadOnlyHidden(true);
  return dialog.DoModal() == IDOK && !files.isEmpty() ? files[0].GetText() : KxString();
}

int prepareLoad(const KxString& path) {
  CVrDocContext* context = documentViewContext();
  CVrNamedData* data = context ? context->namedData() : nullptr;
  if (data) data->setText(kCurrentName, path);
  CVrApplications* applications = CVrSystem::instance()->vrApplications();
  const int status = applications ? applications->prepareManagedLoad(path) : 0;
  if (data) data->setText(kCurrentName, L"");
  return status;
}

void loadAssembly(void* data) {
  constexpr int kNotInstalled = 1, kNotStarted = 2;
  const std::unique_ptr<KxString> path(static_cast<KxString*>(data));
  if (!path) return;
  const int status = prepareLoad(*path);
  const CVrAppInfo* application = hostAppInfo();
  if (status == kNotInstalled)
    complain(
        messageText(35108, L"--##Error: Please install .NET 8 environment,and then restart the %s.##---\n"),
        application ? application->appName() : L"");
  if (status == kNotStarted) complain(messageText(35109, L"---##Error: .Net system failed to init.##---\n"));
  kxrxLoadModule(*path, false, false);
}

}  // namespace

void cmdNetload() {
  const bool asks = integerVariable(L"FILEDIA") == 0 || isScriptOrAppCommandActive();
  KxString path = asks ? askAssembly() : chooseAssembly();
  if (path.isEmpty()) return;
  if (const KxDbHostApplicationServices* services = kxdbHostApplicationServices()) {
    KxString found;
    services->findFile(found, path);
    if (!found.isEmpty()) path = found;
  }
  if (KxApDocManager* documents = vrDocumentServices())
    documents->runInApplicationContext(loadAssembly, new KxString(path));
}
