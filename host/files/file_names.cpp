#include "host/files/file_names.h"

#include <cwchar>

#include "host/host.h"
#include "kxcore/paths.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

namespace {

// Whether other systems would take the name too.
bool isFileName(const std::wstring& path) {
  KxString folder, name;
  kxutSplitPath(path.c_str(), folder, name);
  kxutPathRenameExtension(name, L"");
  const std::wstring_view below = std::wstring_view(path).substr(path.find(L':') == 1 ? 2 : 0);
  const auto isForbidden = [](wchar_t c) { return c < L' ' || std::wcschr(L"*?\"<>|:", c); };
  return std::none_of(below.begin(), below.end(), isForbidden) &&
         name.view().find_first_not_of(L'.') != below.npos;
}

}  // namespace

std::wstring fileComplaint(const std::wstring& path, bool writes) {
  Files& files = Host::current().machine.files;
  if (files.isFolder(path)) return L"This is a folder.";
  if (!writes && !files.exists(path)) return L"File not found.";
  if (!writes) return files.isFile(path) ? L"" : L"This is no ordinary file.";
  return isFileName(path) ? L"" : L"This is no file name.";
}
