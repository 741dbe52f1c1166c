#pragma once

#include "afx/tool_bar.h"

// A toolbar of the formatting panel, which also hears of the arrows in it.
class InplaceToolbar : public CToolBar {
 protected:
  void OnVScroll(UINT code, UINT position, CScrollBar* bar);

  DECLARE_MESSAGE_MAP()
};

// Switches one button.
class CToolCmdUI {
 public:
  CToolCmdUI(CToolBar& bar, UINT id) : bar_(bar), id_(id) {}

  void Enable(bool on);
  void SetCheck(bool on);

 private:
  void set(UINT state, bool on);

  CToolBar& bar_;
  const UINT id_;
};
