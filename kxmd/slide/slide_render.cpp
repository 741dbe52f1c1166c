/*
 * Draws the records of a slide into a device context and leaves the scaling to GDI.
 * renderSlideToDC finds the largest scale that fits and sets a transform for the whole loop, so
 * draw can pass on the slide's own coordinates. Transformed and Selected put the context back as
 * it was when they go out of scope.
 */
#include "slide/slide_render.h"

#include <algorithm>

#include "kxcore/environment_colors.h"

namespace {

// Lets a context draw through a transform, and gives it back as it was.
class Transformed {
 public:
  // GDI takes a world transform only in the advanced mode, so the mode is switched before the
  // transform is set.
  Transformed(HDC context, const XFORM& transform)
      : context_(context), mode_(SetGraphicsMode(context, GM_ADVANCED)) {
    GetWorldTransform(context, &transform_);
    SetWorldTransform(context, &transform);
  }
  ~Transformed() {
    // The transform goes back first, since a context can return to GM_COMPATIBLE only while its
    // world transform is the identity.
    SetWorldTransform(context_, &transform_);
    SetGraphicsMode(context_, mode_);
  }
  Transformed(const Transformed&) = delete;
  Transformed& operator=(const Transformed&) = delete;

 private:
  HDC context_;
  int mode_;
  XFORM transform_;
};

// A pen or brush of its own, selected as long as this lives.
class Selected {
 public:
  Selected(HDC context, HGDIOBJ tool)
      : context_(context), tool_(tool), before_(SelectObject(context, tool)) {}
  ~Selected() {
    // A pen or brush must not be deleted while it is selected, so the former one goes back first.
    SelectObject(context_, before_);
    DeleteObject(tool_);
  }
  Selected(const Selected&) = delete;
  Selected& operator=(const Selected&) = delete;

 private:
  HDC context_;
  HGDIOBJ tool_;
  HGDIOBJ before_;
};

void draw(HDC context, const SlideRecord& record) {
  const COLORREF color = kxedGetRGB(record.colour);
  // The kind decides how many points are needed here: one for a dot, two for a vector.
  const KxArray<POINT>& points = record.points;
  const Selected pen(context, CreatePen(PS_SOLID, 1, color));
  if (record.kind == SlideKind::Dot) {
    SetPixel(context, points[0].x, points[0].y, color);
  } else if (record.kind == SlideKind::Fill) {
    const Selected brush(context, CreateSolidBrush(color));
    Polygon(context, points.asArrayPtr(), points.length());
  } else {
    MoveToEx(context, points[0].x, points[0].y, nullptr);
    LineTo(context, points[1].x, points[1].y);
  }
}

// Puts the middle of the slide at the middle of the rectangle, with y upwards.
XFORM centred(const RECT& rectangle, float scale, double highX, double highY) {
  const auto width = static_cast<std::int64_t>(scale * highX),
             height = static_cast<std::int64_t>(scale * highY);
  const std::int64_t left = (std::int64_t{rectangle.left} + rectangle.right - width) / 2;
  const std::int64_t bottom = (std::int64_t{rectangle.top} + rectangle.bottom + height) / 2;
  // A slide of 100 by 100 at scale 1 in a rectangle of 200 by 100 gets left 50 and bottom 100, so
  // its origin lands on (50, 100) and its top on y = 0.
  return {scale, 0, 0, -scale, static_cast<float>(left), static_cast<float>(bottom)};
}

}  // namespace

bool renderSlideToDC(HDC context, const RECT& rectangle, const SlideRecordList& records, double highX,
                     double highY) {
  if (records.isEmpty() || !(highX > 0) || !(highY > 0)) return false;
  const double width = double(rectangle.right) - rectangle.left;
  const double height = double(rectangle.bottom) - rectangle.top;
  const auto scale = static_cast<float>(std::min(width / highX, height / highY));
  // An empty or inverted rectangle ends here, before the context is touched.
  if (!(scale > 0)) return false;
  const Transformed transformed(context, centred(rectangle, scale, highX, highY));
  for (const SlideRecord& record : records) draw(context, record);
  return true;
}
