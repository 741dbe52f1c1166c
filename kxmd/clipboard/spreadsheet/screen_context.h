#pragma once

#include "win/painting.h"

// For measuring on the current drawing's surface, or on the main window without one.
class ScreenContext {
 public:
  ScreenContext();
  ~ScreenContext() { ReleaseDC(window_, context_); }
  ScreenContext(const ScreenContext&) = delete;
  ScreenContext& operator=(const ScreenContext&) = delete;

  operator HDC() const { return context_; }

 private:
  HWND window_ = nullptr;
  HDC context_ = nullptr;
};
