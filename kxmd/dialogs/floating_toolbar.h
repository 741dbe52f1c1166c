#pragma once

#include "afx/wnd.h"

// A small window with tools for what is edited in a drawing view. The user drags it by any of its places that
// isn't a control; keys and the wheel stay the view's.
class FloatingToolbar : public CWnd {
 protected:
  explicit FloatingToolbar(HWND drawingView) : drawingView_(drawingView) {}

  // With its middle above a point of the screen and so far away from it, but inside the area.
  void placeAbove(const POINT& point, int gap, const RECT& area);
  void giveFocusBack();

  void OnClose() { giveFocusBack(); }  // it stays as long as the edit
  BOOL OnEraseBkgnd(CDC* context);
  LRESULT OnNcHitTest(CPoint);
  BOOL OnMouseWheel(UINT keys, short distance, CPoint at);

  DECLARE_MESSAGE_MAP()

 private:
  const HWND drawingView_;
};
