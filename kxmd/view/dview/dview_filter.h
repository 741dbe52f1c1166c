#pragma once

#include "view/view_filter.h"

// Keeps the view quiet while DVIEW asks on the command line: the wheel and the middle button do nothing, and
// the view itself sees to the rest. It stays installed without a loop of its own.
class CGsDviewMsgFilter : public CGsCmdMsgFilter {
 public:
  explicit CGsDviewMsgFilter(CVrInputCenter* drawingView) : CGsCmdMsgFilter(drawingView, nullptr) {}
  ~CGsDviewMsgFilter() override { switchView(false); }

  bool onStart() override;
  bool onEnd() override { return false; }
  bool isEnabled() override { return false; }

  bool onMouseLeave(const MSG& message) override { return view->handleViewMessage(message); }
  bool onChar(const MSG& message) override { return view->handleViewMessage(message); }
  bool onMouseMove(const MSG& message) override { return view->handleViewMessage(message); }
  bool onMouseHover(const MSG& message) override { return view->handleViewMessage(message); }
  bool onLButtonDown(const MSG& message) override { return view->handleViewMessage(message); }
  bool onLButtonUp(const MSG& message) override { return view->isBusy() && view->handleViewMessage(message); }
  bool onRButtonDown(const MSG& message) override { return view->handleViewMessage(message); }
  bool onSize(const MSG& message) override { return view->handleViewMessage(message); }
  bool onSetCursor(const MSG& message) override { return view->handleViewMessage(message); }

  bool onMouseWheel(const MSG&) override { return true; }
  bool onMButtonDown(const MSG&) override { return true; }
  bool onMButtonUp(const MSG&) override { return true; }

  bool onPaint(const MSG&) override { return false; }
  bool onTimer(const MSG&) override { return false; }

 private:
  void switchView(bool on);
};
