#include "access/registry_key.h"

#include "kxcore/profile_names.h"

UserRegistryKey::UserRegistryKey(const KxString& path, Use use) {
  const LSTATUS status = use == ForRead
                             ? RegOpenKeyExW(HKEY_CURRENT_USER, path, 0, KEY_READ, &key_)
                             : RegCreateKeyExW(HKEY_CURRENT_USER, path, 0, nullptr, REG_OPTION_NON_VOLATILE,
                                               KEY_READ | KEY_WRITE, nullptr, &key_, nullptr);
  if (status != ERROR_SUCCESS) key_ = nullptr;
}

UserRegistryKey::~UserRegistryKey() {
  if (key_) RegCloseKey(key_);
}

std::optional<DWORD> UserRegistryKey::number(const wchar_t* name) const {
  DWORD value = 0, type = 0, size = sizeof value;
  if (!key_ || RegQueryValueExW(key_, name, nullptr, &type, reinterpret_cast<BYTE*>(&value), &size) ||
      type != REG_DWORD)
    return std::nullopt;
  return value;
}

void UserRegistryKey::setNumber(const wchar_t* name, DWORD value) {
  if (key_) RegSetValueExW(key_, name, 0, REG_DWORD, reinterpret_cast<const BYTE*>(&value), sizeof value);
}

KxString dialogSettingsPath(const wchar_t* dialog) {
  KxString path;
  path.format(L"%s\\%s\\%s\\Dialogs\\%s", kxrxProductKey(), kxutProfileRootName(), kxutCurrentProfileName(),
              dialog);
  return path;
}
