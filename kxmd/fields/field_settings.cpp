#include "fields/field_settings.h"

#include "dialogs/dialog_settings.h"
#include "kstx/registry_access.h"

int readFieldDialogSetting(const KxString& name, int count, int defaultValue) {
  DWORD value = 0;
  const CKdUiRegistryAccess key(HKEY_CURRENT_USER, dialogSettingsPath(L"field"));
  const bool isThere = !name.isEmpty() && key.IsOpen() && key.GetDWord(name, value);
  const int stored = static_cast<int>(value);
  return isThere && stored >= 0 && stored < count ? stored : defaultValue;
}

void writeFieldDialogSetting(const KxString& name, int value) {
  if (name.isEmpty()) return;
  CKdUiRegistryWriteAccess(HKEY_CURRENT_USER, dialogSettingsPath(L"field"))
      .SetDWord(name, static_cast<DWORD>(value));
}
