/*
 * Reads and writes the value behind a table row. Functions of the host come first, then the
 * profile if a section is named, then the system variable.
 */
#include "options/setting.h"

#include <limits>

#include "access/host_access.h"
#include "access/variables.h"
#include "kxcore/profile_values.h"
#include "kxcore/variables.h"

std::optional<int> readSetting(const Setting& setting) {
  if (setting.host.read) return setting.host.read();
  if (!setting.section) return integerVariable(setting.variable);
  int value = 0;
  const CVrProfileValues* profile = hostProfileValues();
  // No profile and no such entry both give an empty result, so the caller can put in the row's
  // unread value.
  const bool isThere = profile && profile->readInt(setting.section, setting.variable, value);
  return isThere ? std::optional(value) : std::nullopt;
}

void writeSetting(const Setting& setting, int value) {
  if (setting.host.write) {
    setting.host.write(value);
  } else if (setting.section) {
    if (CVrProfileValues* profile = hostProfileValues())
      profile->writeInt(setting.section, setting.variable, value);
  } else {
    // The type follows from the row's range, not from the value: a most of 40000 gives RTLONG even
    // for 5.
    const bool isLong = setting.most > std::numeric_limits<short>::max();
    const KxResBuf wanted{.type = isLong ? RTLONG : RTSHORT, .integer = value};
    kxedSetVar(setting.variable, &wanted);
  }
}
