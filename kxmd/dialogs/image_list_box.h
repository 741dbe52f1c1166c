#pragma once

#include "afx/controls.h"
#include "afx/image_list.h"

// A list that drops down, with a picture before each text.
class CImageListComboBox : public CComboBox {
 public:
  void DrawItem(LPDRAWITEMSTRUCT item) override;

  // Side by side in a bitmap, one for each entry.
  void loadPictures(UINT bitmap, int width);

 private:
  CImageList images_;
  int imageWidth_ = 0;
};
