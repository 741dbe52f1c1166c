/*
 * Opens the general help, or the list of new features either through the online help or from a
 * compiled file. That file is expected in the folder of the main help file, which is therefore
 * located first.
 */
#include "session/help.h"

#include "access/host_access.h"
#include "kxbase/status.h"
#include "kxcore/environment.h"
#include "kxcore/help.h"
#include "kxcore/path_parts.h"
#include "kxcore/paths.h"
#include "kxcore/profile_values.h"
#include "kxcore/prompts.h"
#include "session/html_help.h"

namespace {

bool prefersOnlineHelp() {
  CVrProfileValues* profile = hostProfileValues();
  if (kxapDisableFeature(0) != 1 || !profile) return false;
  int online = 0;
  // A missing entry counts as yes and is written as 1, so later calls read a definite value.
  if (profile->readInt(L"General", L"KstxHelpOnline", online)) return online != 0;
  profile->writeInt(L"General", L"KstxHelpOnline", 1);
  return true;
}

KxString helpFileName() {
  constexpr int kLongest = 1023;
  // ACADHELP goes before KSTXHELP. A value longer than 1023 characters is passed over as if it
  // were not set.
  for (const wchar_t* variable : {L"ACADHELP", L"KSTXHELP"})
    if (KxString name; kxedGetEnv(variable, name) == RTNORM && name.length() <= kLongest) return name;
  return L"kstx.chm";
}

}  // namespace

void cmdHelp() { kxedFunHelp(nullptr); }

void cmdFeatures() {
  if (prefersOnlineHelp()) {
    kxedHelp(nullptr, L"MenuFeature", 0);
    return;
  }
  KxString file;
  if (kxedFindFile(helpFileName(), file) != RTNORM) return;
  KxString folder = folderOf(file);
  kxutPathAppend(folder, L"kstx_new.chm");
  showHtmlHelp(folder);
}
