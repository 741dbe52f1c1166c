#include <stdexcept>

#include "kxbase/registry.h"
#include "kxcore/command_stack.h"
#include "kxcore/print.h"
#include "kxdb/database.h"
#include "kxdb/reactor.h"
#include "kxdb/services.h"
#include "win/modules.h"

// A runtime extension such as users write: commands, a class and a service.

#ifdef FAILING_EXTENSION
static const int started = []() -> int { throw std::runtime_error("no licence"); }();
#endif
#ifdef LASTING_EXTENSION
inline int greetings = 0;  // a symbol that keeps the library in memory
#else
static int greetings = 0;
#endif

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

void greet() { kxutPrintf(L"Hello from the extension. %d\n", ++greetings); }

KxDbDatabaseReactor watcher;
void watch() { kxdbHostApplicationServices()->workingDatabase()->addReactor(&watcher); }
void unwatch() { kxdbHostApplicationServices()->workingDatabase()->removeReactor(&watcher); }
void line() { kxutPrintf(L"The extension's own line.\n"); }

constexpr struct {
  const wchar_t* name;
  KxCommandHandler handler;
} kCommands[] = {{kCommand, greet}, {L"WATCH", watch}, {L"UNWATCH", unwatch}, {L"LINE", line}};

}  // namespace

extern "C" int kxrxEntryPoint(int message, void*) {
  constexpr int kInitialise = 1, kUnload = 2;
  if (message == kInitialise) {
    for (const auto& [name, handler] : kCommands)
      KxEdCommandStackShadow(commandStack())
          .addCommand(kGroup, name, name, 0, handler, nullptr, nullptr, nullptr);
    ownClass = newKxRxClass(kClass, L"KxRxObject", 0, nullptr, nullptr, nullptr);
    services()->atPut(kService, &service);
  }
  if (message == kUnload) {
    services()->remove(kService);
    deleteKxRxClass(ownClass);
    for (const auto& command : kCommands) commandStack()->removeCommand(kGroup, command.name);
  }
  return 0;
}
