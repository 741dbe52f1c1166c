/*
 * A view that remembers its fractions of the window, its border and what it has to paint. It
 * starts out stale and covering the whole window, but needs placeIn() before it can paint. Neither
 * add() nor eraseAll() marks it stale, so invalidate() has to come before the next update().
 */
#pragma once

#include <vector>

#include "kxgs/device.h"

class DeviceView : public KxGsDeviceView {
 public:
  void setViewport(const KxGePoint2d& lowerLeft, const KxGePoint2d& upperRight) override;
  bool isPointInViewport(int x, int y) const override;
  void setViewportBorderVisibility(bool visible) override { hasBorder_ = visible; }
  void setViewportBorderProperties(COLORREF color, int weight) override;
  void getViewportBorderProperties(COLORREF& color, int& weight) const override;
  void setViewportSplitterBoxVisibility(bool) override {}
  // The view keeps the bare pointer and doesn't own it: the drawable must live as long as the view
  // may paint it.
  void add(KxGiDrawable* drawable, KxGsModel*) override { drawables_.push_back(drawable); }
  void eraseAll() override { drawables_.clear(); }
  void invalidate() override { isStale_ = true; }
  void update() override;

  // Without a window it is in no device.
  void placeIn(HWND window, const POINT& size);

 private:
  RECT place() const;
  void drawBorder(HDC context) const;
  void drawContents(HDC context) const;

  KxGePoint2d lowerLeft_, upperRight_{1, 1};
  HWND window_ = nullptr;
  POINT size_;
  bool hasBorder_ = false;
  COLORREF borderColor_ = 0;
  int borderWeight_ = 1;
  bool isStale_ = true;
  std::vector<KxGiDrawable*> drawables_;
};
