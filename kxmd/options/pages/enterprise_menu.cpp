#include "options/pages/enterprise_menu.h"

#include "access/extras.h"
#include "access/host_access.h"
#include "kxcore/files.h"
#include "kxcore/menu_groups.h"
#include "kxcore/profile_values.h"
#include "kxcore/system.h"
#include "kxcore/ui_manager.h"
#include "options/menu_exchange.h"
#include "strings/characters.h"
#include "utility/customisation/customisation_files.h"

static constexpr const wchar_t *kSection = L"General Configuration", *kMenuFile = L"EnterpriseMenuFile";

KxString enterpriseMenuFile() {
  KxString file;
  hostProfileValues()->readString(kSection, kMenuFile, file);
  return file;
}

static KxString groupOf(const KxString& file) {
  return CVrSystem::instance()->vrUiManager()->menuGroupOf(file);
}

// The new menus come before the old ones go. That fails where both have one name, which some hosts tell only
// then, and where others put the new ones in the place of the old, which have none to unload any more.
static bool replaceMenus(const KxString& before, const KxString& file) {
  const KxString replaced = groupOf(before);
  if (!replaced.isEmpty() && text::equalNoCase(menuGroupIn(file).view(), replaced.view()))
    return exchangeMenuGroup(replaced, before, file);
  if (file.isEmpty() || !kxedLoadMenuGroup(file, true).isEmpty()) {
    const KxString old = groupOf(before);
    if (!old.isEmpty()) kxedUnloadMenuGroup(old);
    return true;
  }
  const bool haveOtherNames = !menuGroupIn(before).isEmpty();  // then another try says the same again
  if (replaced.isEmpty() || haveOtherNames || !kxutPathExists(file) ||
      !exchangeMenuGroup(replaced, before, file))
    return false;
  reportLoaded(groupOf(file));
  return true;
}

// The setting goes on naming those that are there, since the next change finds them by it.
void followEnterpriseMenu(const KxString& before) {
  const KxString file = enterpriseMenuFile();
  if (file != before && !replaceMenus(before, file) && !groupOf(before).isEmpty())
    hostProfileValues()->writeString(kSection, kMenuFile, before);
}
