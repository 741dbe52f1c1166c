#pragma once

#include "host/frame/menu_groups.h"
#include "host/frame/toolbars.h"
#include "kxcore/ui_manager.h"

class UiManager : public CVrUiManager, private CVrMenu {
 public:
  int menuGroupCount() const override { return static_cast<int>(menus.all().size()); }
  KxString menuGroupName(int index) const override;
  KxString menuGroupFile(int index) const override;
  KxString menuGroupOf(const wchar_t* file) const override;

  CVrToolbars* toolbars() override { return &bars; }
  CVrMenu* currentMenu() override { return this; }
  void reloadAliases() override;

  MenuGroups menus;
  Toolbars bars{menus};

 private:
  void reload() override;
};
