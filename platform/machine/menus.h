#pragma once

#include <map>
#include <string>
#include <vector>

#include "win/menus.h"
#include "win/window.h"

struct MenuItem {
  UINT flags = 0;
  std::uintptr_t id = 0;
  std::wstring text;
  bool isMarked = false;  // as the one of several that holds
};

// All popup menus by their handles.
class Menus {
 public:
  // An item and the menu that it stands in.
  struct Place {
    std::vector<MenuItem>* items = nullptr;
    std::size_t at = 0;

    explicit operator bool() const { return items != nullptr; }
    MenuItem& operator*() const { return (*items)[at]; }
    MenuItem* operator->() const { return &**this; }
  };

  HMENU create();
  std::vector<MenuItem>* find(HMENU menu);
  // By its position in the menu, or by its id also in a submenu, as the flags say.
  Place find(HMENU menu, UINT item, UINT flags);
  // With its submenus.
  bool destroy(HMENU menu);
  // Made for whoever asks for it first.
  HMENU systemMenuOf(HWND window);
  bool canClose(HWND window);
  void forgetWindow(HWND window);

  // The items as the user sees them, a line each.
  std::wstring look(HMENU menu, std::wstring_view indent = L"");
  // Whether the user can choose the item, also in a submenu.
  bool offers(HMENU menu, std::uintptr_t id);
  // The numbers of those that he can choose by this text or number.
  std::vector<std::uintptr_t> named(HMENU menu, std::wstring_view name);

 private:
  std::map<HMENU, std::vector<MenuItem>> menus_;
  std::map<HWND, HMENU> systemMenus_;
  std::uintptr_t lastHandle_ = 0;
};
