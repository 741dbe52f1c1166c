#include "options/menu_exchange.h"

#include "kxcore/files.h"
#include "kxcore/menu_groups.h"

bool exchangeMenuGroup(const KxString& oldGroup, const KxString& oldFile, const KxString& file) {
  const bool goes = !oldGroup.isEmpty() && (file.isEmpty() || kxutPathExists(file));
  if (goes) kxedUnloadMenuGroup(oldGroup);
  if (file.isEmpty() || !kxedLoadMenuGroup(file, true).isEmpty()) return true;
  if (goes) kxedLoadMenuGroup(oldFile, true);
  return false;
}
