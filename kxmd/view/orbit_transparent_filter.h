#pragma once

#include "view/orbit_filter.h"

// An orbit inside another command, for as long as the middle button and Shift are held. The other
// buttons do nothing meanwhile.
class CGs3dorbitTransparentMsgFilter : public CGs3dorbitMsgFilter {
 public:
  using CGs3dorbitMsgFilter::CGs3dorbitMsgFilter;

  bool onStart() override;
  bool onEnd() override;
  bool onKeyDown(const MSG&) override { return false; }
  bool onKeyUp(const MSG& message) override;
  bool onMouseMove(const MSG& message) override;
  bool onLButtonDown(const MSG&) override { return true; }
  bool onLButtonUp(const MSG&) override { return true; }
  bool onRButtonDown(const MSG&) override { return true; }
  bool onRButtonUp(const MSG&) override { return true; }
  bool onLButtonDblClk(const MSG&) override { return true; }
  bool onMButtonDown(const MSG&) override { return true; }
  bool onMButtonUp(const MSG& message) override;
};
