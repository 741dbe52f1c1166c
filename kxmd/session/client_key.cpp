#include "session/client_key.h"

#include <iterator>

#include "access/host_access.h"
#include "kxcore/base64.h"
#include "kxcore/paths.h"
#include "kxcore/system.h"
#include "strings/json.h"
#include "win/profile.h"
#include "win/registry.h"

std::wstring windowsProductName() {
  HKEY key = nullptr;
  if (RegOpenKeyExW(HKEY_LOCAL_MACHINE, L"Software\\Microsoft\\Windows NT\\CurrentVersion", 0, KEY_READ,
                    &key))
    return L"";
  wchar_t name[260] = L"";
  DWORD size = sizeof name - sizeof *name;
  const bool read = RegQueryValueExW(key, L"ProductName", nullptr, nullptr, reinterpret_cast<BYTE*>(name),
                                     &size) == ERROR_SUCCESS;
  RegCloseKey(key);
  return read ? name : L"";
}

bool buildClientKey(const wchar_t* iniPath, std::wstring& key) {
  const CVrAppInfo* info = hostAppInfo();
  if (!info) return false;
  const KxArray<KxString> language = kxutSplitString(info->uiLanguage(), L'-');
  const std::wstring version = KxString(info->clientVersion()).kszPtr();
  const std::wstring model = windowsProductName();
  if (language.length() != 2 || version.empty() || model.empty()) return false;
  wchar_t product[260];
  GetPrivateProfileStringW(L"FeedbackInfo", L"ProductType", L"Kestrix2D", product, std::size(product),
                           iniPath);

  // The server knows the record by its exact layout.
  const struct {
    const wchar_t *name, *separator, *value;
  } members[] = {{L"country", L": ", language[1]},
                 {L"language", L" : ", info->uiLanguage()},
                 {L"channelCode", L" : ", L""},
                 {L"clientType", L" : ", product},
                 {L"clientVersion", L" : ", version.c_str()},
                 {L"deviceId", L" : ", L""},
                 {L"deviceName", L" : ", L""},
                 {L"deviceModel", L" : ", model.c_str()},
                 {L"deviceVersion", L" : ", L""}};
  std::wstring record;
  for (const auto& member : members)
    record += text::format(L"%s\n      \"%s\"%s\"%s\"", record.empty() ? L"\n    {" : L",", member.name,
                           member.separator, text::escapeJson(member.value));
  record += L"\n    }\n    ";
  key = text::fromUtf8(CBase64Coder::encode(text::toUtf8(record)));
  return true;
}
