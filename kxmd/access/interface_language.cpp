#include "access/interface_language.h"

#include "access/host_access.h"
#include "kxcore/system.h"
#include "strings/characters.h"

bool isChineseInterface() {
  const CVrAppInfo* info = hostAppInfo();
  const wchar_t* language = info ? info->uiLanguage() : nullptr;
  return language && text::equalNoCase(language, L"zh-CN");
}
