/*
 * Looks for a file under the name as given and then in each support folder, in their order. The
 * first place that exists and isn't a folder wins.
 */
#include "host/host.h"
#include "kxbase/status.h"
#include "kxcore/prompts.h"

int kxedFindFile(const wchar_t* name, KxString& result) {
  if (!name || !*name) return RTERROR;
  Files& files = Host::current().machine.files;
  std::vector<std::wstring> places = {name};
  for (const std::wstring& folder : Host::current().supportPath) places.push_back(folder + L"\\" + name);
  for (const std::wstring& place : places) {
    if (!files.exists(place) || files.isFolder(place)) continue;
    result = files.fullName(place);
    return RTNORM;
  }
  // The result is left untouched when nothing is found.
  return RTERROR;
}
