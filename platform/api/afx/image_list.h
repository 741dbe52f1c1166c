#pragma once

#include "afx/wnd.h"
#include "win/bitmaps.h"

constexpr UINT ILC_MASK = 0x0001;
constexpr UINT ILC_COLOR4 = 0x0004;
constexpr UINT ILC_COLOR24 = 0x0018;

// Small pictures of one size for the items of lists and trees, which take copies.
class CImageList : public CObject {
 public:
  ~CImageList() override;

  BOOL Create(int width, int height, UINT flags, int initial, int growth);
  // Answers the picture's number.
  int Add(HICON icon);
  int GetImageCount() const { return count_; }

 private:
  int count_ = 0;
};
