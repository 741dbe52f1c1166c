#include "host/host.h"
#include "host/kxcore/variables.h"
#include "kxdb/database.h"

namespace {
constexpr const wchar_t* kPermission = L"XEDIT";
}

bool KxDbDatabase::xrefEditEnabled() const {
  return std::get<short>(*Host::current().variables.get(kPermission, this)) != 0;
}

Kstx::ErrorStatus KxDbDatabase::setXrefEditEnabled(bool enabled) {
  const bool isSet = Host::current().variables.set(kPermission, static_cast<short>(enabled), this);
  return isSet ? Kstx::eOk : Kstx::eInvalidInput;
}
