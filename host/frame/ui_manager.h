#pragma once

#include "host/frame/menu_groups.h"
#include "kxcore/ui_manager.h"

class UiManager : public CVrUiManager {
 public:
  int menuGroupCount() const override { return static_cast<int>(menus.all().size()); }
  KxString menuGroupName(int index) const override;
  KxString menuGroupFile(int index) const override;
  KxString menuGroupOf(const wchar_t* file) const override;

  MenuGroups menus;
};
