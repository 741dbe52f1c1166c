#include "host/files/file_names.h"

#include <algorithm>
#include <cwchar>

#include "host/host.h"
#include "kxcore/path_parts.h"
#include "kxcore/paths.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/strings/file_names.h"
#include "strings/one_of.h"

namespace {

// Whether other systems would take the name too.
bool isFileName(const std::wstring& path) {
  KxString name = fileNameOf(path);
  kxutPathRenameExtension(name, L"");
  const std::wstring_view below = std::wstring_view(path).substr(path.find(L':') == 1 ? 2 : 0);
  const auto isForbidden = [](wchar_t c) { return c < L' ' || std::wcschr(L"*?\"<>|:", c); };
  return std::none_of(below.begin(), below.end(), isForbidden) &&
         name.view().find_first_not_of(L'.') != below.npos;
}

// Each part of a path is a name on the disk, which counts its bytes.
bool isTooLong(std::wstring_view path) {
  constexpr std::size_t kLongest = 255;
  while (!path.empty()) {
    const std::wstring_view name = path.substr(0, path.find(L'\\'));
    if (text::toFileName(name).size() > kLongest) return true;
    path.remove_prefix(std::min(path.size(), name.size() + 1));
  }
  return false;
}

}  // namespace

std::wstring fileComplaint(const std::wstring& path, bool writes) {
  Files& files = Host::current().machine.files;
  if (isTooLong(path)) return L"This name is too long for the disk.";
  if (files.isFolder(path)) return L"This is a folder.";
  if (!writes && !files.exists(path)) return L"File not found.";
  if (!writes) return files.isFile(path) ? L"" : L"This is no ordinary file.";
  return isFileName(path) ? L"" : L"This is no file name.";
}

bool isOfDrawings(std::wstring_view extension) {
  constexpr std::wstring_view kDrawings[] = {L".dwg", L".dxf", L".dwt", L".dws"};
  return text::isOneOf(extension, kDrawings);
}
