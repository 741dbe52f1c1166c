/*
 * Supplies what an import measures and looks up: a device context for the screen's resolution, the
 * default font, the XML styles with their fallback, and an empty grid for the cells.
 */
#include "clipboard/spreadsheet/item_agent.h"

#include "clipboard/spreadsheet/screen_context.h"
#include "kxcore/drawing_view.h"
#include "kxcore/main_frame.h"
#include "win/picture_files.h"

ScreenContext::ScreenContext() {
  if (IKstxDrawingSurface* surface = kxedGetCurDrawingSurface())
    window_ = surface->windowHandle();
  else if (CWnd* frame = kxedGetKstxFrame())
    window_ = frame->GetSafeHwnd();
  // With neither window the handle is null, and GetDC gives the context of the whole screen.
  context_ = GetDC(window_);
}

void COleItemAgent::readScreenMetrics() {
  GetFontDescription(GetStockObject(DEFAULT_GUI_FONT), &defaultFont);
  const ScreenContext screen;
  constexpr int kUsual = 96;
  const auto resolution = [&](int measure) {
    const int pixels = GetDeviceCaps(screen, measure);
    // A resolution of 0 would make the cell sizes 0, which CellReader takes as not yet measured.
    return pixels > 0 ? pixels : kUsual;
  };
  pixelsPerInchX = resolution(LOGPIXELSX);
  pixelsPerInchY = resolution(LOGPIXELSY);
}

std::optional<XmlStyle> COleItemAgentExcel::findXmlStyle(const KxString& id) const {
  auto found = styles.find(std::wstring(id.view()));
  if (found == styles.end()) found = styles.find(L"Default");
  return found == styles.end() ? std::nullopt : std::optional(found->second);
}

// Negative counts become 0 here, as the casts below would turn them into huge sizes.
SheetData::SheetData(int rows, int columns) : rowCount(std::max(rows, 0)), columnCount(std::max(columns, 0)) {
  cells.assign(static_cast<std::size_t>(rowCount),
               std::vector<SheetCell>(static_cast<std::size_t>(columnCount)));
  rowHeights.resize(static_cast<std::size_t>(rowCount));
  columnWidths.resize(static_cast<std::size_t>(columnCount));
}
