#include "kstx/registry_access.h"

#include <cwchar>
#include <string>

CKdUiRegistryAccess::CKdUiRegistryAccess(HKEY root, const wchar_t* path) {
  RegOpenKeyExW(root, path, 0, KEY_READ, &key_);
}

CKdUiRegistryAccess::~CKdUiRegistryAccess() {
  if (key_) RegCloseKey(key_);
}

BOOL CKdUiRegistryAccess::GetDWord(const wchar_t* name, DWORD& value) const {
  DWORD type = 0, read = 0, size = sizeof read;
  if (!key_ || RegQueryValueExW(key_, name, nullptr, &type, reinterpret_cast<BYTE*>(&read), &size) ||
      type != REG_DWORD)
    return FALSE;
  value = read;
  return TRUE;
}

BOOL CKdUiRegistryAccess::GetString(const wchar_t* name, KxString& value) const {
  DWORD type = 0, size = 0;
  if (!key_ || RegQueryValueExW(key_, name, nullptr, &type, nullptr, &size) ||
      (type != REG_SZ && type != REG_EXPAND_SZ))
    return FALSE;
  std::wstring text(size / sizeof(wchar_t) + 1, L'\0');
  if (RegQueryValueExW(key_, name, nullptr, nullptr, reinterpret_cast<BYTE*>(text.data()), &size))
    return FALSE;
  value = text.c_str();
  return TRUE;
}

CKdUiRegistryWriteAccess::CKdUiRegistryWriteAccess(HKEY root, const wchar_t* path) {
  RegCreateKeyExW(root, path, 0, nullptr, REG_OPTION_NON_VOLATILE, KEY_ALL_ACCESS, nullptr, &key_, nullptr);
}

BOOL CKdUiRegistryWriteAccess::SetDWord(const wchar_t* name, DWORD value) const {
  return key_ &&
         !RegSetValueExW(key_, name, 0, REG_DWORD, reinterpret_cast<const BYTE*>(&value), sizeof value);
}

BOOL CKdUiRegistryWriteAccess::SetString(const wchar_t* name, const wchar_t* value) const {
  const auto size = static_cast<DWORD>((std::wcslen(value) + 1) * sizeof(wchar_t));
  return key_ && !RegSetValueExW(key_, name, 0, REG_SZ, reinterpret_cast<const BYTE*>(value), size);
}

CKdUiRegistryDeleteAccess::CKdUiRegistryDeleteAccess(HKEY root, const wchar_t* path) {
  RegOpenKeyExW(root, path, 0, KEY_ALL_ACCESS, &key_);
}

BOOL CKdUiRegistryDeleteAccess::DeleteKey(const wchar_t* name) const {
  return key_ && name && *name && !RegDeleteTreeW(key_, name);
}
