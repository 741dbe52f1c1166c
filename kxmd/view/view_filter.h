#pragma once

#include <memory>

#include "kxcore/message_filter.h"
#include "view/point_tracker.h"

// Turns the messages of a drawing view into what a view command does: drags of the left button drive the
// command's tracker, the middle button pans and the wheel zooms. Enter, Esc or Space end the command.
class CGsCmdMsgFilter : public CVrMessageFilter {
 public:
  CGsCmdMsgFilter(CVrInputCenter* drawingView, std::unique_ptr<CGsCmdPointTracker> pointTracker);
  ~CGsCmdMsgFilter() override;
  CGsCmdMsgFilter(const CGsCmdMsgFilter&) = delete;
  CGsCmdMsgFilter& operator=(const CGsCmdMsgFilter&) = delete;

  bool filterMessage(const MSG& message) override;
  bool onStart() override;
  bool onEnd() override;
  bool isEnabled() override { return true; }
  void propagateViewChanges() override;

  // Each answers whether the message is done with.
  virtual bool onMouseLeave(const MSG&) { return false; }
  virtual bool onChar(const MSG& message);
  virtual bool onKeyDown(const MSG&) { return false; }
  virtual bool onKeyUp(const MSG&) { return false; }
  virtual bool onMouseMove(const MSG& message);
  virtual bool onMouseHover(const MSG&) { return false; }
  virtual bool onLButtonDown(const MSG& message);
  virtual bool onLButtonUp(const MSG& message);
  virtual bool onRButtonDown(const MSG&) { return false; }
  virtual bool onRButtonUp(const MSG&) { return false; }
  virtual bool onLButtonDblClk(const MSG&) { return false; }
  virtual bool onMouseWheel(const MSG& message);
  virtual bool onMButtonDblClk(const MSG&) { return false; }
  virtual bool onMButtonDown(const MSG& message);
  virtual bool onMButtonUp(const MSG& message);
  virtual bool onPaint(const MSG& message);
  virtual bool onSize(const MSG& message);
  virtual bool onSetCursor(const MSG& message);
  virtual bool onTimer(const MSG& message);

 protected:
  enum class ZoomWindow { FirstCorner, SecondCorner, None };

  // Also in an animation that the tracker has begun.
  void endLoop(WPARAM key);
  void zoomExtents();
  void clearCursorShape();
  std::uintptr_t startAnimationTimer();
  void stopAnimationTimer();
  KxGePoint3d pixelToWorld(const POINT& pixel) const;

  bool ended = false;
  bool dragging = false;  // the tracker, with the left button
  CVrInputCenter* const view;
  std::unique_ptr<CGsCmdPointTracker> tracker;  // may be missing
  const bool transparent;                       // runs inside another command
  POINT windowCorner1;
  POINT windowCorner2;
  ZoomWindow zoomWindowState = ZoomWindow::None;  // which of its corners comes next
  POINT last;                                     // where the cursor was seen
  bool middlePanning = false;
  bool viewChanged = false;
  std::uintptr_t timerId = 0;
  DWORD pressTicks;
  POINT pressPoint;

 private:
  bool coalesceUpdates(const MSG& message);
  void handleDeferredUpdate(const MSG& message);

  void killAnimationTimer();
  void finishDisplay();

  bool applyZoomWindow();
  void drawZoomWindow();
  void endMiddlePan();
  void showCursor(const POINT& pixel);

  bool usesWindowTimer_ = false;
};
