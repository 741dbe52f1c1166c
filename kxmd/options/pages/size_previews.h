#pragma once

#include "afx/controls.h"

// Shows a square as large as it will be in the drawing.
class CPreviewCtrl : public CStatic {
 public:
  // Half of the square's side at a display that isn't scaled up.
  void setSize(int pixels);

 protected:
  virtual void draw(CDC& context, const CRect& area) = 0;
  void OnPaint();

  // Of an element of the drawing window; inverted when it couldn't be seen on the background.
  static COLORREF colorOf(int element);
  CRect square(const CRect& area) const;

  DECLARE_MESSAGE_MAP()

 private:
  int size_ = 0;
};

class COsnapMarkStatic : public CPreviewCtrl {
  void draw(CDC& context, const CRect& area) override;
};

class COsnapApertureStatic : public CPreviewCtrl {
  void draw(CDC& context, const CRect& area) override;
};

class CPickBoxStatic : public CPreviewCtrl {
  void draw(CDC& context, const CRect& area) override;
};

class CGripStatic : public CPreviewCtrl {
 public:
  void setColor(int index);

 private:
  void draw(CDC& context, const CRect& area) override;

  int color_ = 150;
};
