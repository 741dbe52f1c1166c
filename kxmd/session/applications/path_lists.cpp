#include "session/applications/path_lists.h"

#include <algorithm>

#include "dialogs/dialog_settings.h"
#include "kstx/registry_access.h"
#include "strings/one_of.h"

namespace {
KxString valueName(int index, const wchar_t* list) { return KxString().format(L"%d%s", index, list); }
KxString countName(const wchar_t* list) { return KxString(L"Num") + list; }
}  // namespace

void readPathList(const wchar_t* dialogKey, const wchar_t* list, KxArray<KxString>& paths) {
  const CKdUiRegistryAccess key(HKEY_CURRENT_USER, KxString(dialogKey) + L"\\" + list);
  DWORD count = 0;
  if (!key.IsOpen() || !key.GetDWord(countName(list), count)) return;
  // A damaged count ends with the values that are there.
  for (int i = 0; i < static_cast<int>(count); ++i) {
    KxString path;
    if (!key.GetString(valueName(i, list), path)) return;
    if (!path.isEmpty()) paths.append(path);
  }
}

void writePathList(const wchar_t* dialogKey, const wchar_t* list, const KxArray<KxString>& paths) {
  if (paths.isEmpty()) {
    CKdUiRegistryDeleteAccess(HKEY_CURRENT_USER, dialogKey).DeleteKey(list);
    return;
  }
  const CKdUiRegistryWriteAccess key(HKEY_CURRENT_USER, KxString(dialogKey) + L"\\" + list);
  for (int i = 0; i < paths.length(); ++i) key.SetString(valueName(i, list), paths[i]);
  key.SetDWord(countName(list), static_cast<DWORD>(paths.length()));
}

bool containsPath(const KxArray<KxString>& paths, const KxString& path) {
  return text::isOneOf(path.view(), paths);
}

void readStartupSuite(KxArray<KxString>& paths) {
  readPathList(dialogSettingsPath(L"Appload"), kStartupList, paths);
}
