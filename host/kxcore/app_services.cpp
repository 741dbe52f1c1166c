/*
 * Answers the application services from the current host: the dialog switch is kept in the
 * variable FILEDIA and the registry root is the product key.
 */
#include "kxcore/app_services.h"

#include "host/host.h"
#include "host/kxcore/variables.h"
#include "kxcore/profile_names.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"

KXRX_DEFINE(KxDbHostAppServices, KxDbHostApplicationServices, nullptr)

bool KxDbHostAppServices::hostDialogSwitch() const {
  return Host::current().variables.integer(L"FILEDIA") != 0;
}

void KxDbHostAppServices::setHostDialogSwitch(bool on) {
  // Stored as a short, 1 or 0.
  Host::current().variables.set(L"FILEDIA", static_cast<short>(on));
}

void KxDbHostAppServices::setReadsAside(bool on) {
  // Switches nothing; the call is only logged.
  Machine::current().calls.add(L"setReadsAside", L"%d", on);
}

KxString KxDbHostAppServices::userRegistryRoot() const { return kxrxProductKey(); }
