#pragma once

#include "kxcore/system.h"

// What another part of the application offers under a name; null when it isn't there.
template <typename Service>
Service* namedService(const wchar_t* name) {
  return dynamic_cast<Service*>(CVrSystem::instance()->vrNamedObjects()->get(name));
}
