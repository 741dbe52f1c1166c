/*
 * Completes a path that is being typed. The part up to the last slash names the folder, placesOf
 * tells where that may be, and the entries there that begin with the rest are returned behind the
 * folder as it was typed.
 */
#include "platform/user/file_names.h"

#include <algorithm>

#include "platform/machine/files.h"
#include "strings/characters.h"

namespace {

// Names without a drive or a root are looked for in the current folder, and then where the user is.
std::vector<std::wstring> placesOf(Files& files, const std::wstring& folder) {
  if (const std::wstring place = files.fromStart(folder); !place.empty()) return {place};
  const bool isWhole = folder.find(L':') != folder.npos || folder.find_first_of(L"\\/") == 0;
  if (isWhole) return {files.fullName(folder)};
  return {files.fullName(L".\\" + folder), files.fromStart(L".\\" + folder)};
}

}  // namespace

std::vector<std::wstring> filesBeginning(Files& files, std::wstring_view typed) {
  // "docs\re" gives "docs\" and "re"; without a slash, npos + 1 is 0 and the folder is empty.
  const std::wstring folder(typed.substr(0, typed.find_last_of(L"\\/") + 1));
  const std::wstring_view begun = typed.substr(folder.size());
  std::vector<std::wstring> found;
  for (const std::wstring& place : placesOf(files, folder))
    for (const Files::Entry& entry : files.list(place))
      if (text::equalNoCase(entry.name.substr(0, begun.size()), begun))
        found.push_back(folder + entry.name + (entry.isFolder ? L"\\" : L""));
  std::sort(found.begin(), found.end(), text::LessNoCase());
  // Both places may hold the same name. unique drops only neighbours, so the sort has to come
  // first.
  found.erase(std::unique(found.begin(), found.end()), found.end());
  return found;
}
