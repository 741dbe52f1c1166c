#include "kxbase/registry.h"
#include "kxcore/command_stack.h"
#include "kxcore/print.h"
#include "win/modules.h"

// A runtime extension such as users write: a command, a class and a service.

namespace {

#ifdef OTHER_EXTENSION
constexpr const wchar_t *kGroup = L"OTHER", *kCommand = L"SALUTE", *kClass = L"OtherClass",
                        *kService = L"OtherService";
#else
constexpr const wchar_t *kGroup = L"SAMPLE", *kCommand = L"GREET", *kClass = L"SampleClass",
                        *kService = L"SampleService";
#endif

KxRxObject service;
KxRxClass* ownClass = nullptr;

KxEdCommandStack* commandStack() {
  return KxEdCommandStack::cast(kxrxSysRegistry()->at(L"ACRX_REGISTERED_COMMANDS"));
}
KxRxDictionary* services() { return KxRxDictionary::cast(kxrxSysRegistry()->at(L"ServiceDictionary")); }

void greet() { kxutPrintf(L"Hello from the extension.\n"); }

}  // namespace

extern "C" int kxrxEntryPoint(int message, void*) {
  constexpr int kInitialise = 1, kUnload = 2;
  if (message == kInitialise) {
    KxEdCommandStackShadow(commandStack())
        .addCommand(kGroup, kCommand, kCommand, 0, greet, nullptr, nullptr, nullptr);
    ownClass = newKxRxClass(kClass, L"KxRxObject", 0, nullptr, nullptr, nullptr);
    services()->atPut(kService, &service);
  }
  if (message == kUnload) {
    services()->remove(kService);
    deleteKxRxClass(ownClass);
    commandStack()->removeCommand(kGroup, kCommand);
  }
  return 0;
}
