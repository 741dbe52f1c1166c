/*
 * Records what is drawn as elements in device coordinates, while fills and pictures for a selected
 * bitmap become pixels at once. Drawing calls convert their points with toDevice; add then cuts
 * the element to the clip and stores it with the bitmap, or with the context when there is none.
 * Tools carry a count of the contexts and saved states that hold them. SelectObject, restore and
 * release must keep that count in balance, because DeleteObject goes by it.
 */
#include "platform/machine/device_context.h"

#include <cmath>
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

Drawn area(HDC context, const RECT& rect, COLORREF color) {
  return {Drawn::Area,
          color,
          {context->toDevice(rect.left, rect.top), context->toDevice(rect.right, rect.top),
           context->toDevice(rect.right, rect.bottom), context->toDevice(rect.left, rect.bottom)}};
}

Drawn withPen(HDC context, Drawn line) {
  line.penStyle = context->pen->style;
  // The width follows the mapping but never falls below one pixel, so a pen of width 0 still
  // shows.
  line.penWidth = std::max(1, static_cast<int>(std::lround(context->pen->width * context->scale())));
  return line;
}

// Both ways by the smaller scale where a circle has to stay one.
Drawn::Point pixelsPerUnit(const Mapping& mapping) {
  const double x = double(mapping.viewport.cx) / mapping.window.cx;
  const double y = double(mapping.viewport.cy) / mapping.window.cy;
  if (mapping.mode != MM_ISOTROPIC) return {x, y};
  // With factors of 2 and -1 both become 1 in size, while copysign keeps the direction of each
  // axis, here 1 and -1.
  const double scale = std::min(std::abs(x), std::abs(y));
  return {std::copysign(scale, x), std::copysign(scale, y)};
}

}  // namespace

HGDIOBJ makeTool(HGDIOBJ__ object) {
  // DeleteObject gives this back, so tools that were never deleted remain in the ledger.
  Machine::current().ledger.take(kTool);
  return new HGDIOBJ__(std::move(object));
}

HPEN CreatePen(int style, int width, COLORREF color) {
  return makeTool({.kind = HGDIOBJ__::Pen, .color = color, .width = width, .style = style});
}
HBRUSH CreateSolidBrush(COLORREF color) { return makeTool({.kind = HGDIOBJ__::Brush, .color = color}); }
HFONT CreateFontIndirectW(const LOGFONTW* font) { return makeTool({.kind = HGDIOBJ__::Font, .font = *font}); }

BOOL GetFontDescription(HFONT font, LOGFONTW* description) {
  if (!font || font->kind != HGDIOBJ__::Font) return FALSE;
  *description = font->font;
  return TRUE;
}

HGDIOBJ GetStockObject(int object) {
  // Starting with a count of 1 as if selected somewhere, the shared objects are refused by
  // DeleteObject as long as selections are balanced.
  static HGDIOBJ__ hollow{.kind = HGDIOBJ__::Brush, .isHollow = true, .selected = 1};
  static HGDIOBJ__ font{.kind = HGDIOBJ__::Font, .font = {.lfFaceName = L"Kestrel Sans"}, .selected = 1};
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
  // A map doesn't move its entries, so the pointer stays valid when brushes for other elements are
  // added. A later call for the same element returns the brush made first.
  return &brushes.try_emplace(element, brush).first->second;
}

BOOL DeleteObject(HGDIOBJ object) {
  // A saved state counts as well, so a tool can't vanish while a restore could still bring it
  // back.
  if (!object || object->selected) return FALSE;
  delete object;
  Machine::current().ledger.give(kTool);
  return TRUE;
}

HGDIOBJ& HDC__::selected(HGDIOBJ__::Kind kind) {
  // Returns the place itself and not a copy, as SelectObject and release write the new tool
  // through it.
  return kind == HGDIOBJ__::Pen     ? pen
         : kind == HGDIOBJ__::Brush ? brush
         : kind == HGDIOBJ__::Font  ? font
                                    : bitmap;
}

HDC__::HDC__() {
  pen = &ownPen;
  brush = &ownBrush;
  font = &ownFont;
}

void HDC__::release() {
  // Saved states go first, so that their objects are let go and only the current selection is left
  // for the loop.
  if (!saved.empty()) restore(1);
  for (HGDIOBJ own : {&ownPen, &ownBrush, &ownFont}) {
    // Down and up again leaves an own tool at 1 when it was still selected. Otherwise the foreign
    // tool loses this context and may be deleted by its maker.
    --selected(own->kind)->selected;
    ++own->selected;
    selected(own->kind) = own;
  }
  if (bitmap) --std::exchange(bitmap, nullptr)->selected;
}

void HDC__::restore(std::size_t number) {
  const auto letGo = [](const DeviceState& state) {
    for (const HGDIOBJ tool : state.tools())
      if (tool) --tool->selected;
  };
  // The current state and those saved after the wanted one lose their objects. The wanted state
  // keeps its counts, which pass to the context. With three saved, restore(2) lets go of the
  // current and the third, takes over the second and leaves the first. The number must lie between
  // 1 and saved.size().
  letGo(*this);
  for (std::size_t i = number; i < saved.size(); ++i) letGo(saved[i]);
  static_cast<DeviceState&>(*this) = saved[number - 1];
  saved.resize(number - 1);
}

void HDC__::add(Drawn element) {
  if (!clip || cut(element, *clip)) (bitmap ? bitmap->drawn : drawn).push_back(std::move(element));
}

void HDC__::put(const RECT& place, const Pixels& picture) {
  const Drawn::Point corner = toDevice(place.left, place.top);
  const Drawn::Point opposite = toDevice(place.right, place.bottom);
  if (!bitmap) {
    drawn.push_back({Drawn::Picture, 0, {corner, opposite}, L"", picture});
    return;
  }
  // Elements lie over the bitmap's pixels, so those wholly within the new picture have to go, or
  // they would show on top of it. What reaches beyond it stays.
  std::erase_if(bitmap->drawn, [&](const Drawn& below) {
    return std::all_of(below.points.begin(), below.points.end(), [&](const Drawn::Point& point) {
      return point.x >= corner.x && point.x <= opposite.x && point.y >= corner.y && point.y <= opposite.y;
    });
  });
  const int left = static_cast<int>(corner.x), top = static_cast<int>(corner.y);
  Pixels& canvas = bitmap->pixels;
  // Limits the copy to columns that exist on both sides. A picture 20 wide at left = -5 on a
  // canvas 10 wide gives first = 5 and end = 15, which land in columns 0 to 9. The picture isn't
  // stretched.
  const int first = std::max(0, -left), end = std::min(picture.width, canvas.width - left);
  for (int y = std::max(0, -top); first < end && y < std::min(picture.height, canvas.height - top); ++y) {
    const auto row = picture.all.begin() + std::ptrdiff_t{y} * picture.width;
    std::copy(row + first, row + end,
              canvas.all.begin() + std::ptrdiff_t{top + y} * canvas.width + left + first);
  }
}

HGDIOBJ SelectObject(HDC context, HGDIOBJ object) {
  if (!context || !object) return nullptr;
  HGDIOBJ& place = context->selected(object->kind);
  // Selecting the same object again takes one off and adds one, so its count stays right. The
  // object returned is no longer counted for this context.
  if (place) --place->selected;
  ++object->selected;
  return std::exchange(place, object);
}

Drawn::Point HDC__::toDevice(double x, double y) const {
  // The world transform comes first, then the mapping from window to viewport. With a window
  // origin of 10, a scale of 2 and a viewport origin of 5, the page's 30 becomes 45.
  const double pageX = x * transform.eM11 + y * transform.eM21 + transform.eDx;
  const double pageY = x * transform.eM12 + y * transform.eM22 + transform.eDy;
  const auto [scaleX, scaleY] = pixelsPerUnit(mapping);
  return {(pageX - mapping.windowOrigin.x) * scaleX + mapping.viewportOrigin.x,
          (pageY - mapping.windowOrigin.y) * scaleY + mapping.viewportOrigin.y};
}

double HDC__::scale() const {
  const Drawn::Point origin = toDevice(0, 0), x = toDevice(1, 0), y = toDevice(0, 1);
  // The root of the area that a unit square covers: 2 pixels by 8 give 4. Taking the origin off
  // removes any shift, and a rotation changes nothing.
  return std::sqrt(std::abs((x.x - origin.x) * (y.y - origin.y) - (x.y - origin.y) * (y.x - origin.x)));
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
  // Equal products mean a determinant of zero, which would flatten everything onto a line or a
  // point.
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
  // A null pen leaves no element, but the position below moves all the same.
  if (context->pen->style != PS_NULL)
    context->add(withPen(
        context, {Drawn::Line,
                  context->pen->color,
                  {context->toDevice(context->position.x, context->position.y), context->toDevice(x, y)}}));
  context->position = {x, y};
  return TRUE;
}

BOOL Polygon(HDC context, const POINT* points, int count) {
  if (count < 2) return FALSE;
  Drawn filled{Drawn::Area, context->brush->color, {}};
  for (int i = 0; i < count; ++i) filled.points.push_back(context->toDevice(points[i].x, points[i].y));
  context->add(std::move(filled));
  return TRUE;
}

COLORREF SetPixel(HDC context, int x, int y, COLORREF color) {
  context->add({Drawn::Pixel, color, {context->toDevice(x, y)}});
  return color;
}

BOOL FillRect(HDC context, const RECT* rect, HBRUSH brush) {
  if (brush->isHollow) return TRUE;
  // On a bitmap the fill goes through put, which also removes the elements it covers; a rectangle
  // turned inside out becomes an empty picture.
  if (context->bitmap)
    context->put(*rect, Pixels(std::max<LONG>(rect->right - rect->left, 0),
                               std::max<LONG>(rect->bottom - rect->top, 0), brush->color));
  else
    context->add(area(context, *rect, brush->color));
  return TRUE;
}

BOOL FrameRect(HDC context, const RECT* rect, HBRUSH brush) {
  Drawn frame = area(context, *rect, brush->color);
  frame.shape = Drawn::Line;
  // A line isn't closed by cutAt, so the first corner is repeated to draw the fourth side.
  frame.points.push_back(frame.points.front());
  context->add(std::move(frame));
  return TRUE;
}

BOOL Rectangle(HDC context, int left, int top, int right, int bottom) {
  const RECT rect{left, top, right, bottom};
  FillRect(context, &rect, context->brush);
  // The pen can stand in for a brush because FrameRect reads nothing but its colour. Framing after
  // filling keeps the outline on top.
  return FrameRect(context, &rect, context->pen);
}

BOOL DrawFocusRect(HDC context, const RECT* rect) {
  Drawn focus = area(context, *rect, 0);
  focus.shape = Drawn::Focus;
  context->add(std::move(focus));
  return TRUE;
}
