/*
 * Keeps the current machine's chain of extension modules. Once a module's state is initialised,
 * the CDynLinkLibrary objects made from it enter the chain and the ledger by themselves and leave
 * both when they are deleted. AfxTermExtensionModule deletes those that bear the module's handle.
 */
#include "platform/machine/extensions.h"

#include <algorithm>

#include "platform/machine/call_log.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"

namespace {
constexpr const wchar_t* kLink = L"extension module";
Extensions& extensions() { return Machine::current().extensions; }
}  // namespace

BOOL AfxInitExtensionModule(AFX_EXTENSION_MODULE& state, HMODULE module) {
  // A refusal comes before the state is touched, so terminating it later does nothing.
  if (!Machine::current().calls.answer(L"AfxInitExtensionModule", TRUE)) return FALSE;
  state.bInitialized = TRUE;
  state.hModule = module;
  return TRUE;
}

void AfxTermExtensionModule(AFX_EXTENSION_MODULE& state, BOOL) {
  if (!state.bInitialized) return;
  state.bInitialized = FALSE;
  // Walks over a copy, because each deleted link erases itself from the chain, which would spoil
  // the iteration.
  const std::vector<CDynLinkLibrary*> chain = extensions().chain;
  for (CDynLinkLibrary* link : chain)
    if (link->m_hModule == state.hModule) delete link;
}

CDynLinkLibrary::CDynLinkLibrary(AFX_EXTENSION_MODULE& state, BOOL) : m_hModule(state.hModule) {
  // The newest link stands first.
  extensions().chain.insert(extensions().chain.begin(), this);
  Machine::current().ledger.take(kLink);
}

CDynLinkLibrary::~CDynLinkLibrary() {
  std::erase(extensions().chain, this);
  Machine::current().ledger.give(kLink);
}

HINSTANCE AfxGetResourceHandle() { return extensions().resources; }
