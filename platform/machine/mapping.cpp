/*
 * Implements the mapping between logical units and device pixels, along with saving and restoring
 * a context's state. Modes, origins and extents are only stored in the context's Mapping here, and
 * toDevice() on the context does the actual conversion. LPtoDP uses it directly, while DPtoLP
 * derives the reverse from it. Saved states form a stack within the context, numbered from 1.
 */
#include <algorithm>
#include <cmath>
#include <utility>

#include "platform/machine/device_context.h"

// How drawings come to their place on the device, and the states that are kept meanwhile.

namespace {

constexpr int kPixelsPerInch = 96;

// The modes with a size of their own for each unit, upward.
constexpr struct {
  int mode;
  int unitsPerInch;
} kMeasures[] = {
    {MM_LOMETRIC, 254}, {MM_HIMETRIC, 2540}, {MM_LOENGLISH, 100}, {MM_HIENGLISH, 1000}, {MM_TWIPS, 1440}};

BOOL setOrigin(POINT& origin, int x, int y, POINT* before) {
  if (before) *before = origin;
  origin = {x, y};
  return TRUE;
}

// Only two modes leave it to the caller.
BOOL setExtent(const Mapping& mapping, SIZE& extent, int width, int height, SIZE* before) {
  if (before) *before = extent;
  // In the other modes the extent stays as it is, yet the call succeeds and has already told the
  // extent before.
  if (mapping.mode != MM_ISOTROPIC && mapping.mode != MM_ANISOTROPIC) return TRUE;
  if (width == 0 || height == 0) return FALSE;
  extent = {width, height};
  return TRUE;
}

}  // namespace

int SetMapMode(HDC context, int mode) {
  Mapping& mapping = context->mapping;
  const auto* measure = std::find_if(std::begin(kMeasures), std::end(kMeasures),
                                     [&](const auto& known) { return known.mode == mode; });
  if (measure != std::end(kMeasures)) {
    // As many units as an inch has are mapped to 96 pixels, so in MM_LOMETRIC 254 units make 96
    // pixels. The negative height turns the y axis upward.
    mapping.window = {measure->unitsPerInch, measure->unitsPerInch};
    mapping.viewport = {kPixelsPerInch, -kPixelsPerInch};
  } else if (mode == MM_TEXT) {
    mapping.window = mapping.viewport = {1, 1};
  } else if (mode != MM_ISOTROPIC && mode != MM_ANISOTROPIC) {
    // Isotropic and anisotropic modes pass by this and keep the extents of the mode before until
    // the caller sets others. An unknown mode changes nothing.
    return 0;
  }
  return std::exchange(mapping.mode, mode);
}

int GetMapMode(HDC context) { return context->mapping.mode; }

BOOL SetWindowOrgEx(HDC context, int x, int y, POINT* before) {
  return setOrigin(context->mapping.windowOrigin, x, y, before);
}
BOOL SetViewportOrgEx(HDC context, int x, int y, POINT* before) {
  return setOrigin(context->mapping.viewportOrigin, x, y, before);
}
BOOL SetWindowExtEx(HDC context, int width, int height, SIZE* before) {
  return setExtent(context->mapping, context->mapping.window, width, height, before);
}
BOOL SetViewportExtEx(HDC context, int width, int height, SIZE* before) {
  return setExtent(context->mapping, context->mapping.viewport, width, height, before);
}

BOOL LPtoDP(HDC context, POINT* points, int count) {
  for (POINT* point = points; point != points + count; ++point) {
    // Rounds to the nearest pixel, halves away from zero.
    const Drawn::Point device = context->toDevice(point->x, point->y);
    *point = {static_cast<LONG>(std::lround(device.x)), static_cast<LONG>(std::lround(device.y))};
  }
  return TRUE;
}

BOOL DPtoLP(HDC context, POINT* points, int count) {
  // Asks where the origin and one unit along each axis land, which is enough to describe the whole
  // linear mapping. So this follows whatever toDevice() does, without knowing its parts.
  const Drawn::Point origin = context->toDevice(0, 0), right = context->toDevice(1, 0),
                     up = context->toDevice(0, 1);
  const double xx = right.x - origin.x, xy = right.y - origin.y, yx = up.x - origin.x, yy = up.y - origin.y;
  // The determinant, by which the inverse is divided. With a scale of 2 and the origin at (10, 20)
  // it is 4, and the device point (14, 26) gives x = 4, y = 6, thus (4 * 2 / 4, 6 * 2 / 4) = (2,
  // 3).
  const double size = xx * yy - xy * yx;
  for (POINT* point = points; point != points + count; ++point) {
    const double x = point->x - origin.x, y = point->y - origin.y;
    *point = {static_cast<LONG>(std::lround((x * yy - y * yx) / size)),
              static_cast<LONG>(std::lround((y * xx - x * xy) / size))};
  }
  return TRUE;
}

int SaveDC(HDC context) {
  // The saved copy has the same tools selected, so each one counts as selected once more.
  for (const HGDIOBJ tool : context->tools())
    if (tool) ++tool->selected;
  context->saved.push_back(*context);
  return static_cast<int>(context->saved.size());
}

BOOL RestoreDC(HDC context, int saved) {
  // Negative numbers count from the latest: with three states saved, -1 means 3 + 1 - 1 = 3. Zero
  // is no state and fails below.
  const int count = static_cast<int>(context->saved.size()), number = saved < 0 ? count + 1 + saved : saved;
  if (number < 1 || number > count) return FALSE;
  context->restore(static_cast<std::size_t>(number));
  return TRUE;
}
