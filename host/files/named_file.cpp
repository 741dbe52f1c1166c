#include "host/files/named_file.h"

#include "host/host.h"
#include "kxbase/status.h"
#include "kxcore/paths.h"
#include "kxcore/prompts.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

std::wstring fromStart(std::wstring_view name) {
  const std::wstring& start = Host::current().part<StartFolder>().path;
  const std::wstring_view first = name.substr(0, name.find_first_of(L"\\/"));
  if (start.empty() || first == name || (first != L"." && first != L"..")) return L"";
  KxString path;
  kxutCombinePath(start.c_str(), std::wstring(name).c_str(), path);
  return Host::current().machine.files.fullName(path.view());
}

std::wstring findNamedFile(std::wstring_view name, std::wstring_view extension) {
  Host& host = Host::current();
  Files& files = host.machine.files;
  const std::wstring typed(name), whole = typed + std::wstring(extension);
  if (!fromStart(name).empty()) {
    for (const std::wstring& wanted : {whole, typed})
      if (const std::wstring path = fromStart(wanted); files.isFile(path)) return path;
    return L"";
  }
  KxString found;
  for (const std::wstring& wanted : {whole, typed})
    if (kxedFindFile(wanted.c_str(), found) == RTNORM) return std::wstring(found.view());
  const std::wstring& start = host.part<StartFolder>().path;
  for (const std::wstring& wanted : {whole, typed})
    if (!start.empty() && kxutCombinePath(start.c_str(), wanted.c_str(), found) && files.isFile(found.view()))
      return files.fullName(found.view());
  return L"";
}

std::wstring newFileNamed(const std::wstring& folder, const std::wstring& name) {
  if (const std::wstring path = fromStart(name); !path.empty()) return path;
  Host& host = Host::current();
  Files& files = host.machine.files;
  const std::wstring& start = host.part<StartFolder>().path;
  KxString path, above, own;
  kxutCombinePath(folder.c_str(), name.c_str(), path);
  const bool namesFolder = kxutPathIsRelative(name.c_str()) && name.find_first_of(L"\\/") != name.npos;
  kxutSplitPath(files.fullName(path.view()).c_str(), above, own);
  if (namesFolder && !files.isFolder(above.view()) && !start.empty())
    kxutCombinePath(start.c_str(), name.c_str(), path);
  return std::wstring(path.view());
}
