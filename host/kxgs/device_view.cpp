/*
 * Keeps a view's place in a window and paints the view there with GDI. Both setViewport() and
 * placeIn() lead to the same calculation, which turns fractions of the window into pixels and fits
 * the width of the field to them. After invalidate(), the next update() paints the border first
 * and the drawables over it.
 */
#include "host/kxgs/device_view.h"

#include "host/kxgi/painting.h"
#include "host/kxgs/pixel.h"
#include "strings/format.h"
#include "win/painting.h"

namespace {

void write(HDC context, const POINT& at, const std::wstring& text) {
  TextOutW(context, at.x, at.y, text.c_str(), static_cast<int>(text.size()));
}

}  // namespace

void DeviceView::setViewport(const KxGePoint2d& lowerLeft, const KxGePoint2d& upperRight) {
  lowerLeft_ = lowerLeft;
  upperRight_ = upperRight;
  placeIn(window_, size_);
}

// The field keeps its height.
void DeviceView::placeIn(HWND window, const POINT& size) {
  window_ = window;
  size_ = size;
  // Fractions count upwards but pixels downwards, hence 1 - y: at 800 by 600, (0, 0) lands on (0,
  // 600) and (1, 1) on (800, 0).
  const auto pixel = [&](const KxGePoint2d& at) { return toPixel({at.x * size.x, (1 - at.y) * size.y, 0}); };
  KxGsView::setViewport({pixel(lowerLeft_), pixel(upperRight_)});
  const RECT r = place();
  // An empty rectangle has no proportions to follow. A field 3 high in 800 by 600 pixels becomes 3
  // * 800 / 600 = 4 wide.
  if (r.right > r.left && r.bottom > r.top)
    setView(position(), target(), upVector(), fieldHeight() * (r.right - r.left) / (r.bottom - r.top),
            fieldHeight());
}

RECT DeviceView::place() const {
  KxGsPixelRect pixels;
  getViewport(pixels);
  return {pixels.lowerLeft.x, pixels.upperRight.y, pixels.upperRight.x, pixels.lowerLeft.y};
}

bool DeviceView::isPointInViewport(int x, int y) const {
  const RECT r = place();
  return x >= r.left && x < r.right && y >= r.top && y < r.bottom;
}

void DeviceView::setViewportBorderProperties(COLORREF color, int weight) {
  borderColor_ = color;
  borderWeight_ = weight;
}
void DeviceView::getViewportBorderProperties(COLORREF& color, int& weight) const {
  color = borderColor_;
  weight = borderWeight_;
}

void DeviceView::update() {
  // The window is tested first, so a view without one stays stale and is painted once it has been
  // placed.
  if (!window_ || !std::exchange(isStale_, false)) return;
  const HDC context = GetDC(window_);
  if (hasBorder_) drawBorder(context);
  drawContents(context);
  ReleaseDC(window_, context);
}

// Where the picture is told in words, the border's corners say where one can click.
void DeviceView::drawBorder(HDC context) const {
  const RECT r = place();
  const HBRUSH brush = CreateSolidBrush(borderColor_);
  // FrameRect draws one unit wide; a weight above 1 shows only as the mark before the corners.
  FrameRect(context, &r, brush);
  DeleteObject(brush);
  write(context, {r.left, r.top},
        text::format(L"%s[%d,%d %d,%d]", borderWeight_ > 1 ? L"> " : L"", r.left, r.top, r.right, r.bottom));
}

void DeviceView::drawContents(HDC context) const {
  Picture picture(*this);
  for (KxGiDrawable* drawable : drawables_) picture.draw(*drawable);
  paintPicture(picture, *this, context, {});
}
