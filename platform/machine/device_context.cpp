#include "platform/machine/device_context.h"

#include <utility>

#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"

namespace {

constexpr const wchar_t* kTool = L"pen, brush, font or bitmap";

// The system's own colours, by the elements that are drawn in them.
constexpr struct {
  int element;
  COLORREF color;
} kColors[] = {
    {COLOR_WINDOW, RGB(255, 255, 255)},  {COLOR_WINDOWTEXT, RGB(0, 0, 0)},
    {COLOR_HIGHLIGHT, RGB(0, 120, 215)}, {COLOR_HIGHLIGHTTEXT, RGB(255, 255, 255)},
    {COLOR_BTNFACE, RGB(240, 240, 240)}, {COLOR_GRAYTEXT, RGB(109, 109, 109)},
    {COLOR_BTNTEXT, RGB(0, 0, 0)},
};

HDC__::Drawn area(HDC context, const RECT& rect, COLORREF color) {
  return {HDC__::Drawn::Area,
          color,
          {context->toDevice(rect.left, rect.top), context->toDevice(rect.right, rect.top),
           context->toDevice(rect.right, rect.bottom), context->toDevice(rect.left, rect.bottom)}};
}

}  // namespace

HGDIOBJ makeTool(const HGDIOBJ__& object) {
  Machine::current().ledger.take(kTool);
  return new HGDIOBJ__(object);
}

HPEN CreatePen(int, int width, COLORREF color) {
  return makeTool({.kind = HGDIOBJ__::Pen, .color = color, .width = width});
}
HBRUSH CreateSolidBrush(COLORREF color) { return makeTool({.kind = HGDIOBJ__::Brush, .color = color}); }
HFONT CreateFontIndirectW(const LOGFONTW* font) { return makeTool({.kind = HGDIOBJ__::Font, .font = *font}); }

BOOL GetFontDescription(HFONT font, LOGFONTW* description) {
  if (!font || font->kind != HGDIOBJ__::Font) return FALSE;
  *description = font->font;
  return TRUE;
}

HGDIOBJ GetStockObject(int object) {
  static HGDIOBJ__ hollow{.kind = HGDIOBJ__::Brush, .isHollow = true, .selected = 1};
  static HGDIOBJ__ font{.kind = HGDIOBJ__::Font, .selected = 1};
  return object == NULL_BRUSH ? &hollow : object == DEFAULT_GUI_FONT ? &font : nullptr;
}

COLORREF GetSysColor(int element) {
  for (const auto& known : kColors)
    if (known.element == element) return known.color;
  return 0;
}

HBRUSH GetSysColorBrush(int element) {
  static std::map<int, HGDIOBJ__> brushes;
  const HGDIOBJ__ brush{.kind = HGDIOBJ__::Brush, .color = GetSysColor(element), .selected = 1};
  return &brushes.try_emplace(element, brush).first->second;
}

BOOL DeleteObject(HGDIOBJ object) {
  if (!object || object->selected) return FALSE;
  delete object;
  Machine::current().ledger.give(kTool);
  return TRUE;
}

HGDIOBJ& HDC__::selected(HGDIOBJ__::Kind kind) {
  return kind == HGDIOBJ__::Pen     ? pen
         : kind == HGDIOBJ__::Brush ? brush
         : kind == HGDIOBJ__::Font  ? font
                                    : bitmap;
}

void HDC__::release() {
  for (HGDIOBJ own : {&ownPen, &ownBrush, &ownFont}) {
    --selected(own->kind)->selected;
    ++own->selected;
    selected(own->kind) = own;
  }
  if (bitmap) --std::exchange(bitmap, nullptr)->selected;
}

void HDC__::put(const RECT& place, const Pixels& picture) {
  const Drawn::Point corner = toDevice(place.left, place.top);
  if (!bitmap) {
    drawn.push_back({Drawn::Picture, 0, {corner, toDevice(place.right, place.bottom)}, L"", picture});
    return;
  }
  const int left = static_cast<int>(corner.x), top = static_cast<int>(corner.y);
  Pixels& canvas = bitmap->pixels;
  for (int y = std::max(0, -top); y < std::min(picture.height, canvas.height - top); ++y)
    for (int x = std::max(0, -left); x < std::min(picture.width, canvas.width - left); ++x)
      canvas.at(left + x, top + y) = picture.at(x, y);
}

HGDIOBJ SelectObject(HDC context, HGDIOBJ object) {
  if (!context || !object) return nullptr;
  HGDIOBJ& place = context->selected(object->kind);
  if (place) --place->selected;
  ++object->selected;
  return std::exchange(place, object);
}

HDC__::Drawn::Point HDC__::toDevice(int x, int y) const {
  return {double(x) * transform.eM11 + double(y) * transform.eM21 + transform.eDx,
          double(x) * transform.eM12 + double(y) * transform.eM22 + transform.eDy};
}

int SetGraphicsMode(HDC context, int mode) { return std::exchange(context->mode, mode); }
int SetBkMode(HDC context, int mode) { return std::exchange(context->backMode, mode); }
COLORREF SetBkColor(HDC context, COLORREF color) { return std::exchange(context->backColor, color); }
COLORREF SetTextColor(HDC context, COLORREF color) { return std::exchange(context->textColor, color); }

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
  HDC__::Drawn filled{HDC__::Drawn::Area, context->brush->color, {}};
  for (int i = 0; i < count; ++i) filled.points.push_back(context->toDevice(points[i].x, points[i].y));
  context->drawn.push_back(std::move(filled));
  return TRUE;
}

COLORREF SetPixel(HDC context, int x, int y, COLORREF color) {
  context->drawn.push_back({HDC__::Drawn::Pixel, color, {context->toDevice(x, y)}});
  return color;
}

BOOL FillRect(HDC context, const RECT* rect, HBRUSH brush) {
  if (brush->isHollow) return TRUE;
  if (context->bitmap)
    context->put(*rect, Pixels(std::max<LONG>(rect->right - rect->left, 0),
                               std::max<LONG>(rect->bottom - rect->top, 0), brush->color));
  else
    context->drawn.push_back(area(context, *rect, brush->color));
  return TRUE;
}

BOOL FrameRect(HDC context, const RECT* rect, HBRUSH brush) {
  HDC__::Drawn frame = area(context, *rect, brush->color);
  frame.shape = HDC__::Drawn::Line;
  frame.points.push_back(frame.points.front());
  context->drawn.push_back(std::move(frame));
  return TRUE;
}

BOOL Rectangle(HDC context, int left, int top, int right, int bottom) {
  const RECT rect{left, top, right, bottom};
  FillRect(context, &rect, context->brush);
  return FrameRect(context, &rect, context->pen);
}

BOOL DrawFocusRect(HDC context, const RECT* rect) {
  HDC__::Drawn focus = area(context, *rect, 0);
  focus.shape = HDC__::Drawn::Focus;
  context->drawn.push_back(std::move(focus));
  return TRUE;
}
