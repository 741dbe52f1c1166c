#include "tables/overlay/indicator_color.h"

#include "kxcore/profile_names.h"
#include "win/registry.h"

std::uint32_t getTableIndicatorColor() {
  constexpr std::uint32_t kGrey = 0xADADAD;
  const KxString path =
      kxrxProductKey() + L"\\Profiles\\" + kxutCurrentProfileName().view() + L"\\Dialogs\\AcTable:Table";
  HKEY key = nullptr;
  if (RegOpenKeyExW(HKEY_CURRENT_USER, path, 0, KEY_READ, &key) != ERROR_SUCCESS) return kGrey;
  BYTE bytes[4] = {};
  DWORD type = 0, size = sizeof bytes;
  const LSTATUS status = RegQueryValueExW(key, L"IndicatorColor", nullptr, &type, bytes, &size);
  RegCloseKey(key);
  if (status != ERROR_SUCCESS || type != REG_BINARY) return kGrey;
  return bytes[0] | std::uint32_t{bytes[1]} << 8 | std::uint32_t{bytes[2]} << 16 |
         std::uint32_t{bytes[3]} << 24;
}
