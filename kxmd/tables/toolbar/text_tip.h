#pragma once

#include <vector>

#include "afx/wnd.h"

namespace TableUITools {

// Shows a text that has no room where it stands, in as many lines as it needs.
class CTipWnd : public CWnd {
 public:
  ~CTipWnd() override;

  // At a point of the screen. Answers false when the text has room there, or is shown already.
  bool showText(CWnd& owner, const CString& text, const CPoint& at, int room);
  void hide();

 protected:
  void OnPaint();
  void OnSize(UINT, int width, int height);
  BOOL OnEraseBkgnd(CDC*) { return TRUE; }
  void OnMouseMove(UINT, CPoint) { hide(); }

  DECLARE_MESSAGE_MAP()

 private:
  CPoint at_;
  std::vector<CString> lines_;
  int lineHeight_ = 10;
};

}  // namespace TableUITools
