#pragma once

#include "afx/wnd.h"
#include "kxbase/string.h"

// Shows a value beside the mouse while the user drags a mark of the ruler or an edge of the frame.
class InplaceTipCtrl : public CWnd {
 public:
  enum Placement { LeftOfPoint = 1, RightOfPoint = 2, AbovePoint = 3 };

  ~InplaceTipCtrl() override;

  // Hidden, for as long as its owner is there.
  void create(CWnd* owner);
  // At a point of the screen.
  void show(const POINT& at, const KxString& text, Placement placement);

 protected:
  BOOL OnEraseBkgnd(CDC*) { return TRUE; }
  void OnPaint();

  DECLARE_MESSAGE_MAP()
};
