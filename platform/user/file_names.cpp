#include "platform/user/file_names.h"

#include <algorithm>

#include "platform/machine/files.h"
#include "strings/characters.h"

// Names are looked for in the current folder and then where the user is.
std::vector<std::wstring> filesBeginning(Files& files, std::wstring_view typed) {
  const std::wstring folder(typed.substr(0, typed.find_last_of(L"\\/") + 1));
  const std::wstring_view begun = typed.substr(folder.size());
  std::vector<std::wstring> places{files.fromStart(folder)};
  if (places[0].empty()) places = {files.fullName(folder.empty() ? L"." : folder)};
  if (files.fromStart(folder).empty() && !files.startFolder.empty())
    places.push_back(files.fromStart(L".\\" + folder));
  std::vector<std::wstring> found;
  for (const std::wstring& place : places)
    for (const Files::Entry& entry : files.list(place)) {
      if (!text::equalNoCase(entry.name.substr(0, begun.size()), begun)) continue;
      found.push_back(folder + entry.name + (entry.isFolder ? L"\\" : L""));
    }
  std::sort(found.begin(), found.end());
  found.erase(std::unique(found.begin(), found.end()), found.end());
  return found;
}
