#include "platform/machine/device_context.h"

#include <utility>

#include "platform/machine/machine.h"

namespace {

constexpr const wchar_t* kTool = L"pen or brush";

HGDIOBJ make(HGDIOBJ__::Kind kind, COLORREF color, int width) {
  Machine::current().ledger.take(kTool);
  return new HGDIOBJ__{kind, color, width};
}

}  // namespace

HPEN CreatePen(int, int width, COLORREF color) { return make(HGDIOBJ__::Pen, color, width); }
HBRUSH CreateSolidBrush(COLORREF color) { return make(HGDIOBJ__::Brush, color, 0); }

BOOL DeleteObject(HGDIOBJ object) {
  if (!object || object->selected) return FALSE;
  delete object;
  Machine::current().ledger.give(kTool);
  return TRUE;
}

HGDIOBJ SelectObject(HDC context, HGDIOBJ object) {
  HGDIOBJ& place = object->kind == HGDIOBJ__::Pen ? context->pen : context->brush;
  --place->selected;
  ++object->selected;
  return std::exchange(place, object);
}

HDC__::Drawn::Point HDC__::toDevice(int x, int y) const {
  return {double(x) * transform.eM11 + double(y) * transform.eM21 + transform.eDx,
          double(x) * transform.eM12 + double(y) * transform.eM22 + transform.eDy};
}

int SetGraphicsMode(HDC context, int mode) { return std::exchange(context->mode, mode); }

BOOL GetWorldTransform(HDC context, XFORM* transform) {
  *transform = context->transform;
  return TRUE;
}

BOOL SetWorldTransform(HDC context, const XFORM* transform) {
  if (context->mode != GM_ADVANCED || transform->eM11 * transform->eM22 == transform->eM12 * transform->eM21)
    return FALSE;
  context->transform = *transform;
  return TRUE;
}

BOOL MoveToEx(HDC context, int x, int y, POINT* before) {
  if (before) *before = context->position;
  context->position = {x, y};
  return TRUE;
}

BOOL LineTo(HDC context, int x, int y) {
  context->drawn.push_back(
      {HDC__::Drawn::Line,
       context->pen->color,
       {context->toDevice(context->position.x, context->position.y), context->toDevice(x, y)}});
  context->position = {x, y};
  return TRUE;
}

BOOL Polygon(HDC context, const POINT* points, int count) {
  if (count < 2) return FALSE;
  HDC__::Drawn area{HDC__::Drawn::Area, context->brush->color, {}};
  for (int i = 0; i < count; ++i) area.points.push_back(context->toDevice(points[i].x, points[i].y));
  context->drawn.push_back(std::move(area));
  return TRUE;
}

COLORREF SetPixel(HDC context, int x, int y, COLORREF color) {
  context->drawn.push_back({HDC__::Drawn::Pixel, color, {context->toDevice(x, y)}});
  return color;
}
