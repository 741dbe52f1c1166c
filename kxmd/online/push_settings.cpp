#include <iterator>

#include "access/host_access.h"
#include "kxcore/paths.h"
#include "kxcore/system.h"
#include "online/advertisement.h"
#include "win/files.h"
#include "win/profile.h"
#include "win/program.h"

namespace {

std::wstring setting(const KxString& iniPath, const wchar_t* section, const wchar_t* key,
                     const wchar_t* otherwise) {
  wchar_t value[260];
  GetPrivateProfileStringW(section, key, otherwise, value, std::size(value), iniPath);
  return value;
}

}  // namespace

void readPushSettings(PushSettings& settings) {
  if (const CVrAppInfo* info = hostAppInfo()) {
    settings.isAllowed = info->allowsAdvertisements();
    settings.clientVersion = KxString(info->clientVersion()).view();
    settings.language = KxString(info->uiLanguage()).view();
  }
  wchar_t program[MAX_PATH];
  if (!GetModuleFileNameW(nullptr, program, MAX_PATH)) return;
  KxString folder, name;
  kxutSplitPath(program, folder, name);
  const KxString iniPath = KxString().format(L"%s\\%s", folder, L"kstx.ini");
  settings.globalServer = setting(iniPath, L"linkurl", L"GLOBALSERVER", L"");
  settings.channelId = setting(iniPath, L"CHANNEL", L"ID", L"0000");
}
