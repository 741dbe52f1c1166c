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

// The new menus come before the old ones go. That fails where both have one name, which some hosts tell only
// then.
static bool replaceMenus(const KxString& old, const KxString& before, const KxString& file) {
  if (!old.isEmpty() && text::equalNoCase(menuGroupIn(file).view(), old.view()))
    return exchangeMenuGroup(old, before, file);
  if (file.isEmpty() || !kxedLoadMenuGroup(file, true).isEmpty()) {
    if (!old.isEmpty()) kxedUnloadMenuGroup(old);
    return true;
  }
  const bool haveOtherNames = !menuGroupIn(before).isEmpty();  // then another try says the same again
  if (old.isEmpty() || haveOtherNames || !kxutPathExists(file) || !exchangeMenuGroup(old, before, file))
    return false;
  reportLoaded(CVrSystem::instance()->vrUiManager()->menuGroupOf(file));
  return true;
}

// The setting goes on naming those that are there, since the next change finds them by it.
void followEnterpriseMenu(const KxString& before) {
  const KxString file = enterpriseMenuFile();
  if (file == before) return;
  const KxString old = CVrSystem::instance()->vrUiManager()->menuGroupOf(before);
  if (!replaceMenus(old, before, file) && !old.isEmpty())
    hostProfileValues()->writeString(kSection, kMenuFile, before);
}
