#include "host/host.h"
#include "host/kxdb/references/chosen_files.h"
#include "kxbase/status.h"
#include "kxcore/path_parts.h"
#include "kxcore/paths.h"
#include "kxcore/prompts.h"
#include "kxdb/database.h"
#include "kxdb/external_references.h"
#include "kxdb/services.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

Kstx::ErrorStatus KxDbHostApplicationServices::findFile(KxString& found, const wchar_t* name,
                                                        const KxDbDatabase* database, int kind) const {
  if (!name || !*name) return Kstx::eFileNotFound;
  Files& files = Host::current().machine.files;
  if (kind == kKxDbFindXrefDrawing && database) {  // it means nothing from where the user is
    const std::wstring path = findChosen(*database, name).path;
    if (!files.isFile(path)) return Kstx::eFileNotFound;
    found = path;
    return Kstx::eOk;
  }
  if (const std::wstring path = files.fromStart(name); !path.empty()) {
    found = path;
    return files.isFile(path) ? Kstx::eOk : Kstx::eFileNotFound;
  }
  std::vector<KxString> folders{L"", database ? folderOf(database->getFilename()) : KxString()};
  for (const std::wstring& support : Host::current().supportPath) folders.push_back(support);
  folders.push_back(files.startFolder);
  for (const KxString& place : folders) {
    KxString path;
    kxutCombinePath(place, name, path);
    if (!files.isFile(path.view())) continue;
    found = files.fullName(path.view());
    return Kstx::eOk;
  }
  return Kstx::eFileNotFound;
}

int kxedFindFile(const wchar_t* name, KxString& result) {
  const auto* services = kxdbHostApplicationServices();
  return services->findFile(result, name, services->workingDatabase()) == Kstx::eOk ? RTNORM : RTERROR;
}
