#include "access/host_access.h"
#include "kxcore/path_parts.h"
#include "kxcore/system.h"
#include "online/advertisement.h"
#include "online/ini_text.h"
#include "win/files.h"
#include "win/program.h"

void readPushSettings(PushSettings& settings) {
  if (const CVrAppInfo* info = hostAppInfo()) {
    settings.isAllowed = info->allowsAdvertisements();
    settings.clientVersion = KxString(info->clientVersion()).view();
    settings.language = KxString(info->uiLanguage()).view();
  }
  wchar_t program[MAX_PATH];
  if (!GetModuleFileNameW(nullptr, program, MAX_PATH)) return;
  const KxString iniPath = KxString().format(L"%s\\%s", folderOf(program), L"kstx.ini");
  settings.globalServer = iniText(iniPath, L"linkurl", L"GLOBALSERVER", L"");
  settings.channelId = iniText(iniPath, L"CHANNEL", L"ID", L"0000");
}
