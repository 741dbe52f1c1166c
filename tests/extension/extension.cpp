#include "kxbase/registry.h"
#include "kxcore/command_stack.h"
#include "kxcore/print.h"
#include "win/modules.h"

// A runtime extension such as users write: a command, a class and a service.

namespace {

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
        .addCommand(L"SAMPLE", L"GREET", L"GREET", 0, greet, nullptr, nullptr, nullptr);
    ownClass = newKxRxClass(L"SampleClass", L"KxRxObject", 0, nullptr, nullptr, nullptr);
    services()->atPut(L"SampleService", &service);
  }
  if (message == kUnload) {
    services()->remove(L"SampleService");
    deleteKxRxClass(ownClass);
    commandStack()->removeCommand(L"SAMPLE", L"GREET");
  }
  return 0;
}
