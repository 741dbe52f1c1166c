/*
 * Passes message hooks to the pump and keeps the ledger in step: an entry is given back only when
 * the pump reports that it removed the hook.
 */
#include "host/frame/main_window.h"

#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"

CVrMessageFilters::~CVrMessageFilters() = default;
CVrMainWindow::~CVrMainWindow() = default;

namespace {
constexpr const wchar_t* kHook = L"message hook";
}

void MessageFilters::add(Hook hook) {
  Machine::current().pump.hooks.add(hook);
  Machine::current().ledger.take(kHook, hook);
}

void MessageFilters::remove(Hook hook) {
  if (Machine::current().pump.hooks.remove(hook)) Machine::current().ledger.give(kHook, hook);
}
