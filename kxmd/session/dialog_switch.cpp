/*
 * An instance reads the host's dialog switch, then clears it, and its destructor puts the old
 * value back. Where the services cast gives null, both steps are skipped.
 */
#include "session/dialog_switch.h"

#include "kxcore/app_services.h"

namespace {

KxDbHostAppServices* services() { return KxDbHostAppServices::cast(kxdbHostApplicationServices()); }

}  // namespace

// The initializer must read the switch before the body clears it, otherwise the destructor would
// restore false.
SavedDialogSwitch::SavedDialogSwitch() : wasOn_(services() && services()->hostDialogSwitch()) {
  if (services()) services()->setHostDialogSwitch(false);
}

SavedDialogSwitch::~SavedDialogSwitch() {
  if (services()) services()->setHostDialogSwitch(wasOn_);
}
