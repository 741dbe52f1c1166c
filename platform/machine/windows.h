#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "win/window.h"

struct Window {
  HWND handle = nullptr;
  HWND parent = nullptr;  // the owner of a window that is no child
  std::vector<HWND> children =
      {};  // and owned windows, in the order of their making, which is the order of Tab
  DWORD style = 0;
  int id = 0;
  std::wstring text = {};
  RECT place = {};  // within the parent, or on the screen for a window that is no child
  WNDPROC procedure = DefWindowProcW;
  bool isGoing = false;
};

// All windows. They are state and messages; nothing is drawn.
class Windows {
 public:
  // The number given is the next free one; the parent learns of its new child.
  HWND create(Window window);
  // A window that is destroyed while it handles a message lives on for whoever still holds it.
  std::shared_ptr<Window> find(HWND window) const;
  void forget(HWND window);

  HWND main = nullptr;  // where input goes when no window has the focus
  HWND focus = nullptr;
  HWND capture = nullptr;

 private:
  std::map<HWND, std::shared_ptr<Window>> windows_;
  std::uintptr_t lastHandle_ = 0x10000;
};
