#pragma once

#include "utility/tray/tray_item.h"

// Shows whether the graphics card draws the views.
class CPerformanceItem : public CMenuTrayItem {
 public:
  CPerformanceItem() : CMenuTrayItem(L"KxSbPerformance") {}

  // To the state that the host has now.
  void refresh();
  void ensureOnStatusBar();

  void OnLButtonDown(UINT, const POINT& at) override { showMenu(at); }
  void OnRButtonDown(UINT, const POINT& at) override { showMenu(at); }

 private:
  void showMenu(const POINT& at);
};
