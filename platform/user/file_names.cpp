#include "platform/user/file_names.h"

#include "platform/machine/files.h"
#include "strings/characters.h"

std::vector<std::wstring> filesBeginning(Files& files, std::wstring_view typed) {
  const std::size_t folder = typed.find_last_of(L"\\/") + 1;
  const std::wstring_view begun = typed.substr(folder);
  std::vector<std::wstring> found;
  for (const Files::Entry& entry :
       files.list(files.fullName(folder ? typed.substr(0, folder) : std::wstring_view(L".")))) {
    if (!text::equalNoCase(entry.name.substr(0, begun.size()), begun)) continue;
    found.push_back(std::wstring(typed.substr(0, folder)) + entry.name + (entry.isFolder ? L"\\" : L""));
  }
  return found;
}
