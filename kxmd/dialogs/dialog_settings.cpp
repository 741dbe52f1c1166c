#include "dialogs/dialog_settings.h"

#include "kxcore/profile_names.h"

KxString dialogSettingsPath(const wchar_t* dialog) {
  KxString path;
  path.format(L"%s\\%s\\%s\\Dialogs\\%s", kxutProfileFileName(), kxutProfileRootName(),
              kxutCurrentProfileName(), dialog);
  return path;
}
