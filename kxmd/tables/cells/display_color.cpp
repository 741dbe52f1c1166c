#include "kxcore/environment_colors.h"
#include "kxcore/system.h"
#include "kxdb/database.h"
#include "kxdb/layer.h"
#include "kxdb/palettes.h"
#include "kxdb/screen_color.h"
#include "tables/cells/cell_queries.h"
#include "tables/current_drawing.h"

namespace {

const std::uint32_t* paletteForBackground() {
  constexpr int kBright = 128;
  const CVrEnvironmentColors* colors =
      CVrSystem::instance() ? CVrSystem::instance()->vrEnvironmentColors() : nullptr;
  const COLORREF background = colors ? colors->backgroundColor(colors->currentContext()) : 0;
  const bool isLight = GetRValue(background) >= kBright || GetGValue(background) >= kBright ||
                       GetBValue(background) >= kBright;
  return isLight ? kxcmAcadLightPalette() : kxcmAcadDarkPalette();
}

std::uint32_t shown(const KxCmEntityColor& color, const std::uint32_t* palette) {
  constexpr int kColors = 256;
  if (!color.isByACI()) return colorOnScreen(color);
  const int index = color.colorIndex();
  return index > 0 && index < kColors ? palette[index] : 0;
}

}  // namespace

std::uint32_t displayRgbOfColor(const KxCmColor& color) {
  constexpr int kOfBlocks = 7;
  const std::uint32_t* palette = paletteForBackground();
  if (color.isByBlock()) return palette[kOfBlocks];
  if (!color.isByLayer()) return shown(color, palette);
  const KxDbDatabase* drawing = currentDrawing();
  const KxDbObjectPointer<KxDbLayerTableRecord> layer(drawing ? drawing->clayer() : KxDbObjectId());
  return layer ? shown(layer->color(), palette) : 0;
}
