#pragma once

#include "kxbase/array.h"
#include "kxbase/rx_object.h"
#include "kxdb/object_id.h"
#include "win/menus.h"

// Has entries for the menu that the user gets for objects which he has chosen.
class KxEdUIContext : public KxRxObject {
  KXRX_DECLARE(KxEdUIContext)

 public:
  // The type is that of the objects. The menu stays the extension's own; null when it has none for them.
  virtual HMENU getMenuContext(const KxRxClass* type, const KxArray<KxDbObjectId>& objects) = 0;
  // The user chose the entry with this id from the menu that was given last.
  virtual void onCommand(UINT id) = 0;
};

// The extensions of all types of objects.
class CVrObjectMenus {
 public:
  virtual ~CVrObjectMenus();
  // Those that were added for no type, for this one, or for one that it derives from.
  virtual KxArray<KxEdUIContext*> extensionsFor(const KxRxClass* type) const = 0;
};

// The extension stays the caller's. Without a type it is for all objects. Answers whether it is new there.
bool kxedAddObjectContextMenu(KxRxClass* type, KxEdUIContext* extension, const void* application);
bool kxedRemoveObjectContextMenu(KxRxClass* type, KxEdUIContext* extension);
// The same for entries that come behind those of the first kind.
bool kxedAddObjectContextMenu2(KxRxClass* type, KxEdUIContext* extension, const void* application);
bool kxedRemoveObjectContextMenu2(KxRxClass* type, KxEdUIContext* extension);
