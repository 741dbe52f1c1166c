#include "online/user_values.h"

#include "kxcore/app_services.h"
#include "kxcore/profile_names.h"
#include "online/trace.h"

namespace {

// Empty when the application has no place for it.
KxString keyName() {
  const KxDbHostAppServices* services = KxDbHostAppServices::cast(kxdbHostApplicationServices());
  return services ? KxString().format(L"%s\\%s", services->userRegistryRoot(), kxutProfileRootName())
                  : KxString();
}

}  // namespace

bool readReg(const wchar_t* name, std::string& bytes) {
  const KxString path = keyName();
  HKEY key = nullptr;
  if (path.isEmpty() || RegOpenKeyExW(HKEY_CURRENT_USER, path, 0, KEY_READ, &key)) return traced(false);
  DWORD size = 0;
  if (RegQueryValueExW(key, name, nullptr, nullptr, nullptr, &size) == ERROR_SUCCESS) {
    std::string value(size, '\0');
    if (RegQueryValueExW(key, name, nullptr, nullptr, reinterpret_cast<BYTE*>(value.data()), &size) ==
        ERROR_SUCCESS)
      bytes = std::move(value);
  }
  RegCloseKey(key);
  return traced(true);
}

bool writeReg(const wchar_t* name, DWORD type, const void* data, DWORD size) {
  const KxString path = keyName();
  HKEY key = nullptr;
  if (path.isEmpty() || RegCreateKeyExW(HKEY_CURRENT_USER, path, 0, nullptr, REG_OPTION_NON_VOLATILE,
                                        KEY_ALL_ACCESS, nullptr, &key, nullptr))
    return traced(false);
  const LSTATUS status = RegSetValueExW(key, name, 0, type, static_cast<const BYTE*>(data), size);
  RegCloseKey(key);
  return traced(status == ERROR_SUCCESS);
}
