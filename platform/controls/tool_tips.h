#pragma once

#include <map>

#include "platform/controls/control.h"

// The texts that explain other controls.
class ToolTips : public Control {
 public:
  using Control::Control;

  std::map<HWND, std::wstring> texts;
  bool isActive = true;
};

// What the user reads who rests the mouse on a control; empty when nothing explains it.
std::wstring toolTipOf(HWND control);
