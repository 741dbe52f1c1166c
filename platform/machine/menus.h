#pragma once

#include <map>
#include <string>
#include <vector>

#include "win/menus.h"

struct MenuItem {
  UINT flags = 0;
  std::uintptr_t id = 0;
  std::wstring text;
};

// All popup menus by their handles.
class Menus {
 public:
  HMENU create();
  std::vector<MenuItem>* find(HMENU menu);
  // With its submenus.
  bool destroy(HMENU menu);

  // The items as the user sees them, a line each.
  std::wstring look(HMENU menu, std::wstring_view indent = L"");
  // Whether the user can choose the item, also in a submenu.
  bool offers(HMENU menu, std::uintptr_t id);

 private:
  std::map<HMENU, std::vector<MenuItem>> menus_;
  std::uintptr_t lastHandle_ = 0;
};
