#include "options/pages/enterprise_menu.h"

#include "access/host_access.h"
#include "kxcore/menu_groups.h"
#include "kxcore/profile_values.h"
#include "kxcore/system.h"
#include "kxcore/ui_manager.h"

static constexpr const wchar_t *kSection = L"General Configuration", *kMenuFile = L"EnterpriseMenuFile";

KxString enterpriseMenuFile() {
  KxString file;
  hostProfileValues()->readString(kSection, kMenuFile, file);
  return file;
}

// The old ones stay until there are others. Two groups of one name can't be there together: then the old one
// goes first, and comes back if the new one doesn't load. The setting goes on naming those that are there,
// since the next change finds them by it.
void followEnterpriseMenu(const KxString& before) {
  const KxString file = enterpriseMenuFile();
  if (file == before) return;
  const KxString old = CVrSystem::instance()->vrUiManager()->menuGroupOf(before);
  const bool isSameName = !old.isEmpty() && old.compareNoCase(kxedMenuGroupInFile(file).view()) == 0;
  if (isSameName) kxedUnloadMenuGroup(old);
  if (!file.isEmpty() && kxedLoadMenuGroup(file, true).isEmpty()) {
    if (isSameName) kxedLoadMenuGroup(before, true);
    if (!old.isEmpty()) hostProfileValues()->writeString(kSection, kMenuFile, before);
    return;
  }
  if (!isSameName && !old.isEmpty()) kxedUnloadMenuGroup(old);
}
