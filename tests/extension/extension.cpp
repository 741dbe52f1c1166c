/*
 * Registers commands, a class and a service when the host sends the initialise message, and takes
 * them out again at the unload message. In between, the commands count greetings, watch the
 * working database, throw, or take and give back things of the host that are chosen by number.
 * What they share lives in variables of the library, so whatever is still registered at unload
 * points into memory that goes with it. Macros choose the names, the linkage of the counter and
 * where next comes from, so that one source builds several libraries.
 */
#include <stdexcept>

#include "afx/wnd.h"
#include "kxbase/registry.h"
#include "kxcore/applications.h"
#include "kxcore/command_stack.h"
#include "kxcore/frame_services.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxcore/status_bar.h"
#include "kxcore/system.h"
#include "kxdb/database.h"
#include "kxdb/reactor.h"
#include "kxdb/services.h"
#include "win/modules.h"
#include "win/time.h"

// A runtime extension such as users write: commands, a class and a service.

#ifdef FAILING_EXTENSION
static const int started = []() -> int { throw std::runtime_error("no licence"); }();
#endif
#ifdef LASTING_EXTENSION
inline int greetings = 0;  // a symbol that keeps the library in memory
#else
static int greetings = 0;
#endif

#ifdef HELPED_EXTENSION
int next(int number);  // in a library beside it
#else
static int next(int number) { return number + 1; }
#endif

namespace {

#ifdef OTHER_EXTENSION
constexpr const wchar_t *kGroup = L"OTHER", *kCommand = L"SALUTE", *kClass = L"OtherClass",
                        *kService = L"OtherService";
#else
constexpr const wchar_t *kGroup = L"SAMPLE", *kCommand = L"GREET", *kClass = L"SampleClass",
                        *kService = L"SampleService";
#endif

// The dictionary is given the address of this static object, so the entry has to go before the
// library does.
KxRxObject service;
KxRxClass* ownClass = nullptr;

KxEdCommandStack* commandStack() {
  return KxEdCommandStack::cast(kxrxSysRegistry()->at(L"ACRX_REGISTERED_COMMANDS"));
}
KxRxDictionary* services() { return KxRxDictionary::cast(kxrxSysRegistry()->at(L"ServiceDictionary")); }

// The count goes on for as long as the library stays loaded: the first greeting shows 1, the
// second 2.
void greet() { kxutPrintf(L"Hello from the extension. %d\n", greetings = next(greetings)); }
// An int isn't derived from std::exception, so only a handler for int or for everything catches
// it.
void fail() { throw 7; }

KxDbDatabaseReactor watcher;
// Both commands ask for the working database anew, so UNWATCH reaches the reactor only while the
// same database is current as at WATCH.
void watch() { kxdbHostApplicationServices()->workingDatabase()->addReactor(&watcher); }
void unwatch() { kxdbHostApplicationServices()->workingDatabase()->removeReactor(&watcher); }

// What it may register with the host, and forget.
CVrFrameServices& frame() { return *CVrSystem::instance()->vrFrameServices(); }
int answer() { return 0; }
void loadNothing() {}
std::uintptr_t timer = 0;
UINT event = 0;
KxPane pane;
class Tool : public CWnd {
} tool;

// Each entry pairs a taking with its giving back, and the index is what the user types. The
// lambdas capture nothing, as plain function pointers demand, so handles such as timer and event
// are kept outside them.
const struct {
  void (*take)();
  void (*give)();
} kHeld[] = {
    {[] { timer = SetTimer(nullptr, 0, 1000, [](HWND, UINT, std::uintptr_t, DWORD) {}); },
     [] { KillTimer(nullptr, timer); }},
    {[] {
       event = timeSetEvent(
           1000, 0, [](UINT, UINT, std::uintptr_t, std::uintptr_t, std::uintptr_t) {}, 0, TIME_PERIODIC);
     },
     [] { timeKillEvent(event); }},
    {[] { tool.Create(nullptr, L"Tool", 0, {}, nullptr, 0); }, [] { tool.DestroyWindow(); }},
    {[] { frame().setAccelerators(nullptr, [](unsigned) { return false; }); },
     [] { frame().releaseAccelerators(nullptr); }},
    {[] { frame().setFrameQueryCallback(answer); }, [] { frame().resetFrameCallback(nullptr); }},
    {[] { frame().setPushInformationCallback(answer); }, [] { frame().setPushInformationCallback(nullptr); }},
    {[] { CVrSystem::instance()->vrStartupLoaders()->add(loadNothing, loadNothing, 1); },
     [] { CVrSystem::instance()->vrStartupLoaders()->clear(); }},
    {[] { kxedGetApplicationStatusBar()->insert(0, pane, true); },
     [] { kxedGetApplicationStatusBar()->remove(pane, true); }},
};
int askWhich() {
  int which = 0;
  // The upper bound follows the table: its eight pairs allow 0 to 7. The status isn't looked at,
  // so 0 stands unless the prompt writes another number.
  kxedGetIntInRange(L"Which? ", 0, static_cast<int>(std::size(kHeld)) - 1, which);
  return which;
}
void hold() { kHeld[askWhich()].take(); }
void letGo() { kHeld[askWhich()].give(); }

void line() { kxutPrintf(L"The extension's own line.\n"); }

constexpr struct {
  const wchar_t* name;
  KxCommandHandler handler;
} kCommands[] = {{kCommand, greet}, {L"WATCH", watch}, {L"UNWATCH", unwatch}, {L"HOLD", hold},
                 {L"LETGO", letGo}, {L"LINE", line},   {L"FAIL", fail}};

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
  // Undoes the registration under the same group and names. It relies on ownClass, which the
  // initialise message has set.
  if (message == kUnload) {
    services()->remove(kService);
    deleteKxRxClass(ownClass);
    for (const auto& command : kCommands) commandStack()->removeCommand(kGroup, command.name);
  }
  return 0;
}
