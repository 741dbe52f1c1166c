#pragma once

#include "afx/tool_bar.h"

// A toolbar of the formatting panel, which also hears of the arrows in it.
class InplaceToolbar : public CToolBar {
 protected:
  void OnVScroll(UINT code, UINT position, CScrollBar* bar);

  DECLARE_MESSAGE_MAP()
};
