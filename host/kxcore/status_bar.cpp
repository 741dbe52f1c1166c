/*
 * Keeps the panes in their order and books inserted ones in the ledger, so an insert should be
 * matched by a remove.
 */
#include "host/kxcore/status_bar.h"

#include <algorithm>

#include "host/host.h"

KxApStatusBar::~KxApStatusBar() = default;

namespace {
constexpr const wchar_t* kPane = L"status bar pane";
}

void StatusBar::showTraySettings() { Machine::current().calls.add(L"showTraySettings"); }

KxPane* StatusBar::pane(int index) {
  return index >= 0 && index < static_cast<int>(panes_.size()) ? panes_[static_cast<std::size_t>(index)]
                                                               : nullptr;
}

void StatusBar::insert(int index, KxPane& pane, bool) {
  // Clamped, so no index fails: with three panes, -1 inserts before the first and 99 after the
  // last.
  panes_.insert(panes_.begin() + std::clamp(index, 0, static_cast<int>(panes_.size())), &pane);
  Machine::current().ledger.take(kPane);
}

void StatusBar::remove(KxPane& pane, bool) {
  // Removing a pane that isn't listed leaves the ledger alone.
  if (std::erase(panes_, &pane)) Machine::current().ledger.give(kPane);
}

KxApStatusBar* kxedGetApplicationStatusBar() { return Host::current().statusBarPart; }
