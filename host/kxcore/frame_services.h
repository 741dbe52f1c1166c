/*
 * Declares the host's side of the application frame: message boxes, refreshing, leaving, and calls
 * put off until runDeferredCalls.
 */
#pragma once

#include <deque>
#include <functional>

#include "kxcore/frame_services.h"

class FrameServices : public CVrFrameServices {
 public:
  void setFrameQueryCallback(QueryCallback callback) override;
  /* Resetting is setting under another name, so both have the same effect. */
  void resetFrameCallback(QueryCallback callback) override { setFrameQueryCallback(callback); }

  int messageBox(const wchar_t* caption, const wchar_t* text, UINT style) override;
  void postDeferredCall(DeferredCall callback, void* data) override;
  void exitApplication() override;
  void refreshFrame() override;
  void updateFrame() override;
  void afterUndoRedo(KxApDocument* document) override;

  void runDeferredCalls();

  QueryCallback frameQuery = nullptr;

 private:
  /* Entries take no arguments, so a callback has to be bound to its data before it goes in. */
  std::deque<std::function<void()>> deferred_;
};
