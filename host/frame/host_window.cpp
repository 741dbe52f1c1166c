/*
 * Ties a window's life to an object; the ledger entry is given back after creation and taken again
 * just before destruction, so the two calls balance.
 */
#include "host/frame/host_window.h"

#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/windows.h"

HostWindow::HostWindow(const Window& window) : handle_(Machine::current().windows.create(window)) {
  Machine::current().ledger.give(L"window");
}

HostWindow::~HostWindow() {
  Machine::current().ledger.take(L"window");
  DestroyWindow(handle_);
}
