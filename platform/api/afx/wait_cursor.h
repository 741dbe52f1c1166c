#pragma once

#include "win/cursor.h"

// The mouse shows that the user has to wait for as long as this lives.
class CWaitCursor {
 public:
  CWaitCursor() : before_(SetCursor(LoadCursorW(nullptr, kWait))) {}
  ~CWaitCursor() { SetCursor(before_); }
  CWaitCursor(const CWaitCursor&) = delete;
  CWaitCursor& operator=(const CWaitCursor&) = delete;

 private:
  static constexpr UINT kWait = 32514;

  HCURSOR before_;
};
