#include "host/kxcore/status_bar.h"

#include "host/host.h"

KxApStatusBar::~KxApStatusBar() = default;

void StatusBar::showTraySettings() { Machine::current().calls.add(L"showTraySettings"); }

KxApStatusBar* kxedGetApplicationStatusBar() { return Host::current().statusBarPart; }
