/*
 * Turns typed names into paths, for files to be found and for files still to be made.
 */
#include "host/files/named_file.h"

#include "host/host.h"
#include "kxbase/status.h"
#include "kxcore/path_parts.h"
#include "kxcore/paths.h"
#include "kxcore/prompts.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

std::wstring findNamedFile(std::wstring_view name, std::wstring_view extension) {
  KxString found;
  // With the extension first, plan means plan.dwg before it means a file called just plan.
  for (const std::wstring& wanted : {std::wstring(name) + std::wstring(extension), std::wstring(name)})
    if (kxedFindFile(wanted.c_str(), found) == RTNORM) return std::wstring(found.view());
  return L"";
}

std::wstring newFileNamed(const std::wstring& folder, const std::wstring& name) {
  Files& files = Host::current().machine.files;
  if (const std::wstring path = files.fromStart(name); !path.empty()) return path;
  KxString path;
  kxutCombinePath(folder.c_str(), name.c_str(), path);
  // For sub\plan.dwg the folder sub decides: the start folder gets the file only if sub is missing
  // below the given one. A bare name stays in the given folder.
  const bool namesFolder = kxutPathIsRelative(name.c_str()) && name.find_first_of(L"\\/") != name.npos;
  const KxString above = folderOf(files.fullName(path.view()));
  if (namesFolder && !files.isFolder(above.view()) && !files.startFolder.empty())
    kxutCombinePath(files.startFolder.c_str(), name.c_str(), path);
  return std::wstring(path.view());
}
