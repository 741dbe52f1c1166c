#pragma once

#include "win/messages.h"

// Sees each message of a drawing view's window before the view does. The view owns it while it is installed.
class CVrMessageFilter {
 public:
  virtual ~CVrMessageFilter();
  // Answers whether the message is done with.
  virtual bool filterMessage(const MSG& message) = 0;
  // Around the view's modal loop.
  virtual bool onStart() = 0;
  virtual bool onEnd() = 0;
  // Without it the loop ends at once and the filter stays.
  virtual bool isEnabled() = 0;
  // Before another filter takes its place for a while.
  virtual void propagateViewChanges() = 0;
  // Each time when there is nothing else to do.
  virtual void onIdleNotify() {}
};
