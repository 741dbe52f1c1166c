#pragma once

#include "win/messages.h"

class InplaceSession;

// While it lives, what the user types and does with the mouse goes to the edit.
class InplaceInputSession {
 public:
  explicit InplaceInputSession(InplaceSession& session);
  ~InplaceInputSession();
  InplaceInputSession(const InplaceInputSession&) = delete;
  InplaceInputSession& operator=(const InplaceInputSession&) = delete;
};

// Posted to the drawing view: the input is over, and what the mouse was doing is.
constexpr UINT kEndInputMessage = 9912;
constexpr UINT kEndMouseMessage = 9913;
