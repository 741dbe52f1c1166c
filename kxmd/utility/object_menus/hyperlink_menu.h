#pragma once

#include "afx/menu.h"
#include "kxcore/edit_services.h"
#include "kxcore/object_menus.h"

// What the user can do with the link of an object that he has chosen.
class KxEdHyperlinkUiContext : public KxEdUIContext {
 public:
  HMENU getMenuContext(const KxRxClass* type, const KxArray<KxDbObjectId>& objects) override;
  void onCommand(UINT id) override;

 private:
  CMenu menu_;
  KxEdHyperlink link_;  // of the object that the menu was made for
};
