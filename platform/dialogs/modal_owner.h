#pragma once

#include <utility>

#include "win/window.h"

// Keeps the user from the window below a modal dialog, and from the one that all of these belong to.
class ModalOwner {
 public:
  explicit ModalOwner(HWND owner) : owner_{owner}, top_{topOwnerOf(owner)} { take(); }
  ~ModalOwner() { free(); }
  ModalOwner(const ModalOwner&) = delete;
  ModalOwner& operator=(const ModalOwner&) = delete;

  void take() {
    if (std::exchange(isTaken_, true)) return;
    focus_ = GetFocus();
    for (Kept* kept : {&owner_, &top_}) kept->wasDisabled = ::EnableWindow(kept->window, FALSE);
  }
  void free() {
    if (!std::exchange(isTaken_, false)) return;
    for (const Kept* kept : {&top_, &owner_})
      if (!kept->wasDisabled) ::EnableWindow(kept->window, TRUE);
    SetFocus(focus_);
  }

 private:
  struct Kept {
    HWND window;
    BOOL wasDisabled = FALSE;
  };

  static HWND topOwnerOf(HWND window) {
    while (const HWND parent = GetParent(window)) window = parent;
    return window;
  }

  Kept owner_;
  Kept top_;
  HWND focus_ = nullptr;
  bool isTaken_ = false;
};
