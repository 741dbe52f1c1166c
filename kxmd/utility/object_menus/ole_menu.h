#pragma once

#include "afx/menu.h"
#include "kxcore/object_menus.h"

// The commands for an object of another application.
class KxEdOleUiContext : public KxEdUIContext {
 public:
  HMENU getMenuContext(const KxRxClass* type, const KxArray<KxDbObjectId>& objects) override;
  void onCommand(UINT id) override;

 private:
  CMenu menu_;
};
