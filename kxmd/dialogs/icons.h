#pragma once

#include "afx/wnd.h"
#include "win/bitmaps.h"

// One of this module's own icons, for the caller to destroy; null when there is none.
HICON moduleIcon(int id, int width, int height);

// Shows one icon, its own, over all of its area.
class KxStatic : public CWnd {
 public:
  ~KxStatic() override { DestroyIcon(icon_); }

  void setIcon(HICON icon) { icon_ = icon; }

 protected:
  void OnPaint();

  DECLARE_MESSAGE_MAP()

 private:
  HICON icon_ = nullptr;
};
