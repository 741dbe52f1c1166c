#pragma once

#include "platform/controls/control.h"

// A row of tabs of which one is selected.
class TabControl : public Control {
 public:
  using Control::Control;

  LRESULT handle(UINT message, WPARAM wParam, LPARAM lParam) override;
  std::function<void()> action(std::wstring_view verb, const std::wstring& argument) override;
  std::wstring look() const override;

  std::vector<std::wstring> tabs;
  int selected = -1;

 private:
  bool has(int tab) const { return tab >= 0 && tab < static_cast<int>(tabs.size()); }
  // As the user does it: the parent may refuse to leave the tab, and learns of the new one.
  void turnTo(int tab);
};
