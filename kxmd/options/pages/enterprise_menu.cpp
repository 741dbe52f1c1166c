#include "options/pages/enterprise_menu.h"

#include "access/host_access.h"
#include "kxcore/profile_values.h"
#include "kxcore/system.h"
#include "kxcore/ui_manager.h"
#include "options/menu_exchange.h"

static constexpr const wchar_t *kSection = L"General Configuration", *kMenuFile = L"EnterpriseMenuFile";

KxString enterpriseMenuFile() {
  KxString file;
  hostProfileValues()->readString(kSection, kMenuFile, file);
  return file;
}

// The setting goes on naming those that are there, since the next change finds them by it.
void followEnterpriseMenu(const KxString& before) {
  const KxString file = enterpriseMenuFile();
  if (file == before) return;
  const KxString old = CVrSystem::instance()->vrUiManager()->menuGroupOf(before);
  if (!exchangeMenuGroup(old, before, file) && !old.isEmpty())
    hostProfileValues()->writeString(kSection, kMenuFile, before);
}
