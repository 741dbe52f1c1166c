#include "options/pages/enterprise_menu.h"

#include "access/host_access.h"
#include "kxcore/menu_groups.h"
#include "kxcore/profile_values.h"
#include "kxcore/system.h"
#include "kxcore/ui_manager.h"

KxString enterpriseMenuFile() {
  KxString file;
  hostProfileValues()->readString(L"General Configuration", L"EnterpriseMenuFile", file);
  return file;
}

// The old ones stay until there are others.
void followEnterpriseMenu(const KxString& before) {
  const KxString file = enterpriseMenuFile();
  if (file == before) return;
  if (!file.isEmpty() && kxedLoadMenuGroup(file, true).isEmpty()) return;
  const KxString old = CVrSystem::instance()->vrUiManager()->menuGroupOf(before);
  if (!old.isEmpty()) kxedUnloadMenuGroup(old);
}
