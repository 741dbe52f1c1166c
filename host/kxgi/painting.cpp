/*
 * Paints a picture into a device context: the background if asked for, then the elements in their
 * order, then the texts. Points go from the world through the view's matrix to pixels, and indexed
 * colors come from a palette chosen for the paper in use. Pens, brushes and fonts live only for
 * the step that makes them, which also puts back what was selected before.
 */
#include "host/kxgi/painting.h"

#include <cmath>
#include <numbers>

#include "host/kxgs/pixel.h"
#include "kxcore/display_palette.h"
#include "kxcore/environment_colors.h"
#include "kxcore/system.h"
#include "kxdb/screen_color.h"

namespace {

// Selects a tool for as long as it lives, and deletes it then.
class SelectedTool {
 public:
  SelectedTool(HDC context, HGDIOBJ tool)
      : context_(context), tool_(tool), before_(SelectObject(context, tool)) {}
  ~SelectedTool() {
    // GDI doesn't delete a pen or brush that is still selected, so the former one goes back first.
    SelectObject(context_, before_);
    DeleteObject(tool_);
  }
  SelectedTool(const SelectedTool&) = delete;
  SelectedTool& operator=(const SelectedTool&) = delete;

 private:
  HDC context_;
  HGDIOBJ tool_, before_;
};

COLORREF backgroundOf(const KxGiPictureLook& look) {
  if (look.background != KxGiPictureLook::kDisplayBackground) return look.background;
  const CVrEnvironmentColors* colors = CVrSystem::instance()->vrEnvironmentColors();
  return colors->backgroundColor(colors->currentContext());
}

// Against which the foreground has to stand out.
COLORREF paperOf(const KxGiPictureLook& look) {
  // A fixed foreground overrules the real background: dark strokes are judged against white,
  // bright ones against black.
  if (look.foreground == KxGiPictureLook::kDark) return RGB(255, 255, 255);
  if (look.foreground == KxGiPictureLook::kBright) return RGB(0, 0, 0);
  return backgroundOf(look);
}

class Painter {
 public:
  Painter(const KxGsView& view, HDC context, const KxGiPictureLook& look)
      : toDevice_(view.worldToDeviceMatrix()),
        context_(context),
        lineWidth_(look.lineWidth),
        palette_(kxcmDispPalette(paperOf(look))) {}

  void paint(const Picture::Element& element) const {
    std::vector<POINT> points;
    for (const KxGePoint3d& point : element.points) points.push_back(pixel(point));
    const COLORREF color = colorOf(element.color);
    if (element.shape == Picture::Element::Area) {
      const SelectedTool brush(context_, CreateSolidBrush(color));
      Polygon(context_, points.data(), static_cast<int>(points.size()));
      return;
    }
    if (element.shape == Picture::Element::Outline) points.push_back(points.front());
    const SelectedTool pen(context_, CreatePen(PS_SOLID, lineWidth_, color));
    MoveToEx(context_, points[0].x, points[0].y, nullptr);
    // LineTo has nowhere to go from a single point, so it is set as a pixel.
    if (points.size() == 1) SetPixel(context_, points[0].x, points[0].y, color);
    for (std::size_t i = 1; i < points.size(); ++i) LineTo(context_, points[i].x, points[i].y);
  }

  // A context places texts by the upper left corner of their first letter.
  void paint(const Picture::Text& text) const {
    const KxGePoint3d start = toDevice_ * text.start, right = toDevice_ * (text.start + text.right),
                      top = toDevice_ * (text.start + text.up);
    constexpr double kFontPerCapital = 4.0 / 3;    // a font is higher than its capitals
    LOGFONTW look{.lfFaceName = L"Kestrel Sans"};  // whatever the text's own font is
    // Negative asks for the height of the letters, not of the line cell. Capitals 12 pixels high
    // give 12 * 4 / 3 = 16, so -16.
    look.lfHeight =
        -static_cast<LONG>(std::lround(std::hypot(top.x - start.x, top.y - start.y) * kFontPerCapital));
    // Zero would mean a default size to GDI, not an invisible text.
    if (look.lfHeight == 0) return;
    constexpr double kTenthsOfDegrees = 1800 / std::numbers::pi;
    // Device y grows downwards, so the difference is turned round for GDI's counterclockwise
    // tenths of degrees. A text running straight up, from y 100 to 90, gives atan2(10, 0), thus
    // 900.
    look.lfEscapement = look.lfOrientation =
        static_cast<LONG>(std::lround(std::atan2(start.y - right.y, right.x - start.x) * kTenthsOfDegrees));
    const SelectedTool font(context_, CreateFontIndirectW(&look));
    const COLORREF before = SetTextColor(context_, colorOf(text.color));
    // Otherwise each text would get a filled box in the background color.
    const int backMode = SetBkMode(context_, TRANSPARENT);
    const POINT at = pixel(text.start + text.up);
    TextOutW(context_, at.x, at.y, text.text.c_str(), static_cast<int>(text.text.size()));
    SetBkMode(context_, backMode);
    SetTextColor(context_, before);
  }

 private:
  POINT pixel(const KxGePoint3d& world) const { return toPixel(toDevice_ * world); }
  COLORREF colorOf(const KxCmEntityColor& color) const {
    // What is neither a color of its own nor an index takes entry 7 of the palette.
    return color.isByColor() ? colorOnScreen(color) : palette_[color.isByACI() ? color.colorIndex() : 7];
  }

  const KxGeMatrix3d toDevice_;
  const HDC context_;
  const int lineWidth_;
  const COLORREF* const palette_;
};

}  // namespace

void paintPicture(const Picture& picture, const KxGsView& view, HDC context, const KxGiPictureLook& look) {
  if (look.fillsBackground) {
    KxGsPixelRect place;
    view.getViewport(place);
    const RECT all{place.lowerLeft.x, place.upperRight.y, place.upperRight.x, place.lowerLeft.y};
    const HBRUSH brush = CreateSolidBrush(backgroundOf(look));
    FillRect(context, &all, brush);
    DeleteObject(brush);
  }
  const Painter painter(view, context, look);
  // Character elements are left out, since the writing is painted from texts() below.
  for (const Picture::Element& element : picture.elements())
    if (element.shape != Picture::Element::Character) painter.paint(element);
  for (const Picture::Text& text : picture.texts()) painter.paint(text);
}
