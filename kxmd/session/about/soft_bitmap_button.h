#pragma once

#include "afx/pictures.h"

// Enlarges a picture for a display that is scaled up.
void scaleBitmapForDpi(CBitmap& bitmap);

// Shows another picture while the mouse is over it.
class CSoftBitmapButton : public CBitmapButton {
 public:
  BOOL loadScaled(UINT normal, UINT selected, UINT hovered);
  void DrawItem(LPDRAWITEMSTRUCT item) override;

  bool stretches = true;  // otherwise the picture keeps its proportions

 protected:
  void OnMouseMove(UINT keys, CPoint at);
  void OnMouseLeave();

  DECLARE_MESSAGE_MAP()

 private:
  const CBitmap& pictureFor(UINT state) const;

  bool isHovered_ = false;
};
