#pragma once

#include "win/types.h"

// What the main window does for others.
class CVrFrameServices {
 public:
  using QueryCallback = int (*)();
  using DeferredCall = void (*)(void*);

  virtual ~CVrFrameServices();

  virtual void setFrameQueryCallback(QueryCallback callback) = 0;
  // Withdraws the callback when given none.
  virtual void resetFrameCallback(QueryCallback callback) = 0;

  // Answers the id of the button that closed the box.
  virtual int messageBox(const wchar_t* caption, const wchar_t* text, UINT style) = 0;
  // Calls back once no command runs.
  virtual void postDeferredCall(DeferredCall callback, void* data) = 0;
  // Ends the session when the command that runs has ended.
  virtual void exitApplication() = 0;
};
