#pragma once

#include "host/frame/color_scheme.h"
#include "host/frame/menu_groups.h"
#include "host/frame/toolbars.h"
#include "kxcore/ui_manager.h"

class UiManager : public CVrUiManager, private CVrMenu {
 public:
  CVrColorScheme* colorScheme() override { return &scheme; }
  void registerDialog(const wchar_t* name, CKdUiDialog* dialog) override;
  void refresh() override;
  void refreshToolbars() override;
  void keepLayoutOf(const wchar_t* profile) override;

  int menuGroupCount() const override { return static_cast<int>(menus.all().size()); }
  KxString menuGroupName(int index) const override;
  KxString menuGroupFile(int index) const override;
  KxString menuGroupOf(const wchar_t* file) const override;

  CVrToolbars* toolbars() override { return &bars; }
  CVrMenu* currentMenu() override { return this; }
  void reloadAliases() override;

  MenuGroups menus;
  ColorScheme scheme;
  Toolbars bars{menus};

 private:
  void reload() override;
};
