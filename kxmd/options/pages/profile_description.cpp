/*
 * Reads a profile's description from the current user's registry. The text changes only if a
 * usable string is found, so profileDescription starts from an empty one.
 */
#include "options/pages/profile_description.h"

#include <array>

#include "kxcore/profile_names.h"
#include "win/registry.h"

KxString profileDescription(const KxString& profile) {
  KxString text;
  readProfileDescription(profile, text);
  return text;
}

void readProfileDescription(const wchar_t* profile, KxString& text) {
  HKEY key = nullptr;
  const KxString path = kxrxProductKey() + L"\\Profiles\\" + profile;
  if (RegOpenKeyExW(HKEY_CURRENT_USER, path, 0, KEY_READ, &key) != ERROR_SUCCESS) return;
  std::array<wchar_t, 2048> buffer{};
  DWORD type = 0, size = sizeof buffer;
  const LSTATUS status =
      RegQueryValueExW(key, L"", nullptr, &type, reinterpret_cast<BYTE*>(buffer.data()), &size);
  RegCloseKey(key);
  // The size is in bytes, and registry strings may lack their terminator. Over 4096 bytes the
  // query fails.
  const std::size_t length = size / sizeof(wchar_t);
  const bool isText =
      status == ERROR_SUCCESS && (type == REG_SZ || type == REG_EXPAND_SZ) && size % sizeof(wchar_t) == 0;
  if (isText && (length == 0 || buffer[length - 1] == L'\0')) text = buffer.data();
}
