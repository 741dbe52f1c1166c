#pragma once

#include "platform/controls/control.h"
#include "platform/controls/entries.h"

// The list of a combo box, a window of its own that is seen while it is open.
class DropList : public Control {
 public:
  DropList(Window& window, Entries& entries) : Control(window), entries_(entries) {}

  // Below the box.
  static HWND create(HWND box, Entries& entries, std::function<void(int)> choose);
  static void show(HWND list, HWND box, int boxHeight, int height);
  static void hide(HWND list) { ShowWindow(list, SW_HIDE); }

  LRESULT handle(UINT message, WPARAM wParam, LPARAM lParam) override;
  bool holdsControls() const override { return true; }

 private:
  int entryAt(int y) const;

  Entries& entries_;
  std::function<void(int)> choose_;
};
