#pragma once

#include "afx/wnd.h"
#include "win/bitmaps.h"

constexpr UINT ILC_MASK = 0x0001;
constexpr UINT ILC_COLOR4 = 0x0004;
constexpr UINT ILC_COLOR24 = 0x0018;
constexpr UINT ILC_COLOR32 = 0x0020;

constexpr UINT ILD_TRANSPARENT = 0x0001;

class CBitmap;

// Small pictures of one size for the items of lists and trees, which take copies.
class CImageList : public CObject {
 public:
  ~CImageList() override;

  BOOL Create(int width, int height, UINT flags, int initial, int growth);
  // With the pictures that a bitmap has side by side.
  BOOL Create(UINT bitmap, int width, int growth, COLORREF transparent);
  // Answers the picture's number.
  int Add(HICON icon);
  // The pictures that a bitmap has side by side.
  int Add(CBitmap* strip, COLORREF transparent);
  int GetImageCount() const { return count_; }
  BOOL Draw(CDC* context, int picture, POINT at, UINT style) const;

  // One of the pictures follows the mouse until the drag ends.
  BOOL BeginDrag(int picture, POINT hotSpot);
  static BOOL DragEnter(CWnd* window, POINT at);
  static BOOL DragMove(POINT at);
  static BOOL DragShowNolock(BOOL show);
  static void EndDrag();

 private:
  int count_ = 0;
  int width_ = 0;
};
