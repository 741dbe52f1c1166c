#include "access/resource_modules.h"
#include "afx/extension.h"
#include "frame/module.h"
#include "win/modules.h"

namespace {

constexpr unsigned kDetach = 0, kAttach = 1;
constexpr int kInitialise = 1, kUnload = 2;

// The resource library's place in the class library, which finds dialog templates and texts through it.
struct ResourceExtension {
  BOOL attached = FALSE;
  HINSTANCE earlierResources = nullptr;
  HMODULE module = nullptr;
  AFX_EXTENSION_MODULE record;
};

AFX_EXTENSION_MODULE ownExtension;
ResourceExtension resourceExtension;

void attachResources() {
  if (resourceExtension.attached) return;
  resourceExtension.attached = AfxInitExtensionModule(resourceExtension.record, resourceModuleInstance);
  if (!resourceExtension.attached) return;
  resourceExtension.earlierResources = AfxGetResourceHandle();
  resourceExtension.module = resourceModuleInstance;
  new CDynLinkLibrary(resourceExtension.record, FALSE);
}

BOOL attach(HINSTANCE instance) {
  if (!AfxInitExtensionModule(ownExtension, instance)) return FALSE;
  resourceModuleInstance = LoadLibraryW(L"kstxres.dll");
  new CDynLinkLibrary(ownExtension, FALSE);
  attachResources();
  return TRUE;
}

void detach() {
  if (resourceExtension.attached) {
    AfxTermExtensionModule(resourceExtension.record, FALSE);
    resourceExtension.attached = FALSE;
  }
  FreeLibrary(resourceModuleInstance);
  AfxTermExtensionModule(ownExtension, FALSE);
}

}  // namespace

extern "C" BOOL DllMain(HINSTANCE instance, DWORD reason, void*) {
  if (reason == kAttach) return attach(instance);
  if (reason == kDetach) detach();
  return TRUE;
}

extern "C" int kxrxEntryPoint(int message, void* /*applicationId*/) {
  if (message == kInitialise) initModule();
  if (message == kUnload) unloadModule();
  return 0;
}

// The host's function of the same name answers; a plain call could come back here.
extern "C" int kxrxGetApiVersion() {
  const auto version =
      reinterpret_cast<int (*)()>(GetProcAddress(GetModuleHandleW(L"kxdb"), "kxrxGetApiVersion"));
  return version();
}
