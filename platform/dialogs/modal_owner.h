#pragma once

#include <utility>

#include "win/window.h"

// Keeps the user from the window below a modal dialog.
class ModalOwner {
 public:
  explicit ModalOwner(HWND owner) : owner_(owner) { take(); }
  ~ModalOwner() { free(); }
  ModalOwner(const ModalOwner&) = delete;
  ModalOwner& operator=(const ModalOwner&) = delete;

  void take() {
    if (std::exchange(isTaken_, true)) return;
    focus_ = GetFocus();
    wasDisabled_ = ::EnableWindow(owner_, FALSE);
  }
  void free() {
    if (!std::exchange(isTaken_, false)) return;
    if (!wasDisabled_) ::EnableWindow(owner_, TRUE);
    SetFocus(focus_);
  }

 private:
  HWND owner_;
  HWND focus_ = nullptr;
  BOOL wasDisabled_ = FALSE;
  bool isTaken_ = false;
};
