/*
 * Answers the Windows registry calls from the Registry of the current machine. Opening a key
 * yields a handle for a path and the access asked for; the calls that work on an open key go
 * through use(), which checks the handle and looks the key up anew. Each handle that is opened is
 * entered in the ledger, and RegCloseKey() gives it back.
 */
#include <cstring>

#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/registry.h"

namespace {

constexpr const wchar_t* kOpenKey = L"registry key";

Registry& registry() { return Machine::current().registry; }

std::wstring below(const std::wstring& path, LPCWSTR subKey) {
  return subKey && *subKey ? path + L"\\" + subKey : path;
}

// The key behind a handle that was opened for this use.
LSTATUS use(HKEY handle, REGSAM access, RegistryKey*& key) {
  const Registry::OpenKey* open = registry().opened(handle);
  if (!open) return ERROR_INVALID_HANDLE;
  // Every bit asked for must have been granted at the opening; 0 asks for none.
  if ((open->access & access) != access) return ERROR_ACCESS_DENIED;
  key = registry().find(open->path);
  return key ? ERROR_SUCCESS : ERROR_KEY_DELETED;
}

LSTATUS giveValue(const RegistryValue& value, DWORD* type, BYTE* data, DWORD* size) {
  const auto needed = static_cast<DWORD>(value.bytes.size());
  if (type) *type = value.type;
  // Compared before *size is overwritten. For 6 bytes with room for 4, data stays untouched, *size
  // becomes 6 and the answer is ERROR_MORE_DATA. Without data, the call only asks for type and
  // size.
  const bool fits = size && *size >= needed;
  if (data && fits) std::memcpy(data, value.bytes.data(), needed);
  if (size) *size = needed;
  return data && !fits ? ERROR_MORE_DATA : ERROR_SUCCESS;
}

LSTATUS giveName(const std::wstring& from, LPWSTR name, DWORD* size) {
  // The room must include the terminator, but the size given back doesn't: abc needs 4 and gives
  // 3.
  if (*size <= from.size()) return ERROR_MORE_DATA;
  std::wmemcpy(name, from.c_str(), from.size() + 1);
  *size = static_cast<DWORD>(from.size());
  return ERROR_SUCCESS;
}

}  // namespace

LSTATUS RegOpenKeyExW(HKEY key, LPCWSTR subKey, DWORD, REGSAM access, HKEY* result) {
  const Registry::OpenKey* parent = registry().opened(key);
  if (!parent) return ERROR_INVALID_HANDLE;
  const std::wstring path = below(parent->path, subKey);
  // Asked before the search, so a refused key gets the same answer whether it exists or not.
  if (registry().refuses(path)) return ERROR_ACCESS_DENIED;
  if (!registry().find(path)) return ERROR_FILE_NOT_FOUND;
  *result = registry().open({path, access});
  Machine::current().ledger.take(kOpenKey);
  return ERROR_SUCCESS;
}

LSTATUS RegCreateKeyExW(HKEY key, LPCWSTR subKey, DWORD, LPWSTR, DWORD, REGSAM access, void*, HKEY* result,
                        DWORD* disposition) {
  const Registry::OpenKey* parent = registry().opened(key);
  if (!parent) return ERROR_INVALID_HANDLE;
  const std::wstring path = below(parent->path, subKey);
  if (!Registry::allows(path)) return ERROR_INVALID_PARAMETER;
  if (registry().refuses(path)) return ERROR_ACCESS_DENIED;
  // Must come before the key is made, or every key would seem to have existed.
  if (disposition) *disposition = registry().find(path) ? REG_OPENED_EXISTING_KEY : REG_CREATED_NEW_KEY;
  registry()[path];
  return RegOpenKeyExW(key, subKey, 0, access, result);
}

LSTATUS RegCloseKey(HKEY key) {
  if (key == HKEY_CURRENT_USER || key == HKEY_LOCAL_MACHINE) return ERROR_SUCCESS;
  if (!registry().close(key)) return ERROR_INVALID_HANDLE;
  Machine::current().ledger.give(kOpenKey);
  return ERROR_SUCCESS;
}

LSTATUS RegQueryValueExW(HKEY handle, LPCWSTR name, DWORD*, DWORD* type, BYTE* data, DWORD* size) {
  RegistryKey* key = nullptr;
  if (const LSTATUS status = use(handle, KEY_QUERY_VALUE, key)) return status;
  const auto value = key->values.find(name ? name : L"");
  return value == key->values.end() ? ERROR_FILE_NOT_FOUND : giveValue(value->second, type, data, size);
}

LSTATUS RegSetValueExW(HKEY handle, LPCWSTR name, DWORD, DWORD type, const BYTE* data, DWORD size) {
  RegistryKey* key = nullptr;
  if (const LSTATUS status = use(handle, KEY_SET_VALUE, key)) return status;
  // The bytes are kept as they come, so a text has its terminator only if the caller counted it in
  // size.
  key->values[name ? name : L""] = {type, std::string(reinterpret_cast<const char*>(data), size)};
  return ERROR_SUCCESS;
}

LSTATUS RegDeleteTreeW(HKEY handle, LPCWSTR subKey) {
  RegistryKey* key = nullptr;
  if (const LSTATUS status = use(handle, 0, key)) return status;
  // Without a sub key, only the contents go. The key itself stays, so the handle can still be
  // used.
  if (!subKey || !*subKey) {
    *key = {};
    return ERROR_SUCCESS;
  }
  const std::wstring path = below(registry().opened(handle)->path, subKey);
  // The operator[] below would make keys that are missing, so a path that doesn't exist has to end
  // here.
  if (!registry().find(path)) return ERROR_FILE_NOT_FOUND;
  const std::size_t end = path.rfind(L'\\');
  registry()[path.substr(0, end)].keys.erase(path.substr(end + 1));
  return ERROR_SUCCESS;
}

LSTATUS RegEnumValueW(HKEY handle, DWORD index, LPWSTR name, DWORD* nameSize, DWORD*, DWORD* type, BYTE* data,
                      DWORD* size) {
  RegistryKey* key = nullptr;
  if (const LSTATUS status = use(handle, KEY_QUERY_VALUE, key)) return status;
  if (index >= key->values.size()) return ERROR_NO_MORE_ITEMS;
  // Values are counted in the order of their names, so adding or deleting one between two calls
  // shifts the indexes.
  const auto& [valueName, value] = *std::next(key->values.begin(), index);
  // This leaves the length without the terminator in *nameSize, so the caller has to set the room
  // again before the next call.
  if (const LSTATUS status = giveName(valueName, name, nameSize)) return status;
  return giveValue(value, type, data, size);
}
