#pragma once

#include "afx/controls.h"

// Shows on black how selection looks in the drawing.
class CEffectPreviewCtrl : public CStatic {
 protected:
  virtual void draw(CDC& context, const CRect& area) = 0;
  void OnPaint();

  DECLARE_MESSAGE_MAP()
};

// An object under the cursor.
class CSelectPreviewCtrl : public CEffectPreviewCtrl {
 public:
  void setEffect(int effect);

 private:
  void draw(CDC& context, const CRect& area) override;

  int effect_ = 2;
};

// The area of a window and of a crossing selection.
class CAreaSelectCtrl : public CEffectPreviewCtrl {
 public:
  struct Look {
    int windowColor = 150;
    int crossingColor = 100;
    int opacity = 25;  // in percent
    bool isShaded = true;
  };
  void setLook(const Look& look);

 private:
  void draw(CDC& context, const CRect& area) override;
  void shade(CDC& context, const CRect& place, int color) const;

  Look look_;
};
