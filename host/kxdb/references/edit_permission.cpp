/*
 * Keeps whether xref editing is enabled as the drawing's integer setting XEDIT, where a number
 * other than 0 means enabled.
 */
#include "host/kxdb/settings.h"
#include "kxdb/database.h"

namespace {
constexpr const wchar_t* kPermission = L"XEDIT";
}

bool KxDbDatabase::xrefEditEnabled() const { return integerSetting(kPermission, this) != 0; }

Kstx::ErrorStatus KxDbDatabase::setXrefEditEnabled(bool enabled) {
  const bool isSet = settings().set(kPermission, static_cast<short>(enabled), this);
  return isSet ? Kstx::eOk : Kstx::eInvalidInput;
}
