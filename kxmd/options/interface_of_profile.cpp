#include "options/interface_of_profile.h"

#include "access/host_access.h"
#include "kxcore/color_scheme.h"
#include "kxcore/menu_groups.h"
#include "kxcore/paths.h"
#include "kxcore/profile_values.h"
#include "kxcore/system.h"
#include "kxcore/ui_manager.h"

namespace {

constexpr const wchar_t *kSection = L"General Configuration", *kMenuFile = L"MenuFile";

void applyLook(CVrUiManager& interface) {
  KxUiAppLook look;
  if (kxuiGetAppLook(look)) return;
  kxuiSetAppLook(look);
  interface.colorScheme()->notify(CVrColorScheme::kChanged);
}

void loadMenus(const CVrUiManager& interface) {
  CVrProfileValues* profile = hostProfileValues();
  KxString file;
  if (!profile->readString(kSection, kMenuFile, file) || file.isEmpty()) return;
  const KxString before = interface.menuGroupFile(0);
  if (kxutPathIsSame(before, file)) return;
  if (!before.isEmpty()) kxedUnloadMenuGroup(interface.menuGroupName(0));
  if (!kxedLoadMenuGroup(file, true).isEmpty()) return;
  if (!before.isEmpty()) kxedLoadMenuGroup(before, true);
  // The file may only be away for now.
  profile->writeString(kSection, kMenuFile, file);
}

}  // namespace

void applyInterfaceOfProfile() {
  CVrUiManager* interface = CVrSystem::instance()->vrUiManager();
  applyLook(*interface);
  loadMenus(*interface);
}
