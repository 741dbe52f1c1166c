#pragma once

#include "platform/machine/windows.h"

// A window of the host itself, which isn't counted among what others hold.
class HostWindow {
 public:
  explicit HostWindow(const Window& window);
  ~HostWindow();
  HostWindow(const HostWindow&) = delete;
  HostWindow& operator=(const HostWindow&) = delete;

  HWND handle() const { return handle_; }

 private:
  const HWND handle_;
};
