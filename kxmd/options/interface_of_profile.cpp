#include "options/interface_of_profile.h"

#include "access/host_access.h"
#include "kxcore/color_scheme.h"
#include "kxcore/files.h"
#include "kxcore/host_ui.h"
#include "kxcore/paths.h"
#include "kxcore/profile_values.h"
#include "kxcore/system.h"
#include "kxcore/ui_manager.h"
#include "options/menu_exchange.h"
#include "utility/tray/acceleration.h"

namespace {

constexpr const wchar_t *kSection = L"General Configuration", *kMenuFile = L"MenuFile";

void applyLook(CVrUiManager& interface) {
  KxUiAppLook look;
  if (kxuiGetAppLook(look)) return;
  kxuiSetAppLook(look);
  interface.colorScheme()->notify(CVrColorScheme::kChanged);
}

void loadMenus(const CVrUiManager& interface) {
  KxString file;
  if (!hostProfileValues()->readString(kSection, kMenuFile, file) || file.isEmpty()) return;
  const KxString before = interface.menuGroupFile(0);
  // A file that isn't there may only be away for now, and costs no other one.
  if (kxutPathIsSame(before, file) || !kxutPathExists(file)) return;
  exchangeMenuGroup(before.isEmpty() ? KxString() : interface.menuGroupName(0), before, file);
}

void applyAcceleration() {
  const CVrHostUi* host = getHostUiObject();
  int wanted = 0;
  hostProfileValues()->readInt(L"General", L"HardwareAccelerate", wanted);
  const bool isWanted = wanted != 0 && host && host->isAccelerationSupported();
  if (host && host->isAccelerated() != isWanted) switchAcceleration(isWanted);
}

}  // namespace

void applyInterfaceOfProfile() {
  CVrUiManager* interface = CVrSystem::instance()->vrUiManager();
  applyLook(*interface);
  loadMenus(*interface);
  applyAcceleration();
}
