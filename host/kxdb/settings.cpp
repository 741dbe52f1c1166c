/*
 * Reaches the current host's settings and reads short integers from them.
 */
#include "host/kxdb/settings.h"

#include "host/host.h"
#include "host/kxdb/drawings.h"
#include "kxdb/services.h"

Settings::~Settings() = default;

Settings& settings() { return *Host::current().drawings.settings; }

short integerSetting(std::wstring_view name, const KxDbDatabase* drawing) {
  // The name must belong to a short: std::get throws for another type.
  return std::get<short>(*settings().get(name, drawing));
}

short integerSetting(std::wstring_view name) {
  return integerSetting(name, kxdbHostApplicationServices()->workingDatabase());
}
