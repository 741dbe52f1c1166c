#include "host/files/named_file.h"

#include "host/host.h"
#include "kxbase/status.h"
#include "kxcore/paths.h"
#include "kxcore/prompts.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

std::wstring findNamedFile(std::wstring_view name, std::wstring_view extension) {
  Host& host = Host::current();
  Files& files = host.machine.files;
  const std::wstring typed(name), whole = typed + std::wstring(extension);
  KxString found;
  for (const std::wstring& wanted : {whole, typed})
    if (kxedFindFile(wanted.c_str(), found) == RTNORM) return std::wstring(found.view());
  const std::wstring& start = host.part<StartFolder>().path;
  for (const std::wstring& wanted : {whole, typed})
    if (!start.empty() && kxutCombinePath(start.c_str(), wanted.c_str(), found) &&
        files.exists(found.view()) && !files.isFolder(found.view()))
      return files.fullName(found.view());
  return L"";
}
