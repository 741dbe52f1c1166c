/*
 * Draws a configuration of viewports in a button, with one graphics view for a tile.
 * showConfiguration connects to the graphics system the first time, drops the former views, builds
 * new ones and asks for a repaint, in which OnPaint updates them. A click moves the highlight and
 * is passed on through onTileChosen. The index of a tile is the same in tileViews_, in
 * tileCaptions_ and in the tiles that the caller hands over.
 */
#include "view/vports/preview_ctrl.h"

#include "access/working_drawing.h"
#include "kxcore/display_palette.h"
#include "kxcore/environment_colors.h"
#include "kxcore/system.h"
#include "kxdb/view_records.h"

namespace {

COLORREF borderColor() {
  constexpr int kForeground = 7;
  // Without environment colors the palette is taken for a background of 0.
  const CVrEnvironmentColors* colors = CVrSystem::instance()->vrEnvironmentColors();
  return kxcmDispPalette(colors ? colors->backgroundColor(0) : 0)[kForeground];
}

}  // namespace

BEGIN_MESSAGE_MAP(CVrPreviewCtrl, CButton)
ON_WM_PAINT()
ON_WM_LBUTTONDOWN()
END_MESSAGE_MAP()

CVrPreviewCtrl::~CVrPreviewCtrl() {
  // This needs device_ and kernel_, so it comes before they go. When connect never ran there are
  // no tiles, and manager_ is null.
  clearTiles();
  if (!manager_) return;
  manager_->destroyModel(model_);
  // The device points to context_, which is a member of this control.
  device_->setUserGiContext(nullptr);
  manager_->destroyDevice(device_);
  manager_->deleteGraphicsKernel(kernel_);
}

// Needs the window, since the device is made for m_hWnd. That is why it waits for the first
// showConfiguration.
void CVrPreviewCtrl::connect() {
  manager_ = kxgsGetGsManager(nullptr);
  kernel_ = manager_->createGraphicsKernel();
  device_ = manager_->createDevice(kernel_, m_hWnd);
  context_.setDatabase(workingDrawing(), true);
  context_.setTtfPolyDrawMode(true);
  device_->setUserGiContext(&context_);
  model_ = manager_->createModel(kernel_);
  CRect client;
  GetClientRect(&client);
  device_->onSize(client.Width(), client.Height());
}

void CVrPreviewCtrl::clearTiles() {
  for (KxGsDeviceView* view : tileViews_) {
    if (!view) continue;
    // Takes the captions out of the view before tileCaptions_ frees them below, so that no view
    // keeps a pointer to one that is gone.
    view->eraseAll();
    device_->erase(view);
    kernel_->deleteView(view);
  }
  tileViews_.removeAll();
  tileCaptions_.clear();
}

CVrPreviewTips* CVrPreviewCtrl::captionsOf(int tile) const {
  const auto at = static_cast<std::size_t>(tile);
  return tile >= 0 && at < tileCaptions_.size() ? tileCaptions_[at].get() : nullptr;
}

void CVrPreviewCtrl::showConfiguration(int tileCount, int arrangement, int tileToHighlight, bool is3D,
                                       const VportsTiles& tiles) {
  constexpr VportsRectangle kWhole{{0, 0}, {1, 1}};
  if (!manager_) connect();
  clearTiles();
  highlightedTile_ = tileToHighlight;
  // With a count of 0 and no tiles, one tile is built.
  if (tileCount > 0 || tiles.isEmpty()) {
    for (const VportsRectangle& place : divideArea(kWhole, std::max(tileCount, 1), arrangement, 0))
      addTileView(place);
  } else {
    for (const VportsTile& tile : tiles) {
      // A record that can't be opened still takes a place, as null, or the later tiles would move
      // to wrong indexes.
      const KxDbObjectPointer<KxDbViewportTableRecord> record(tile.viewportRecord);
      if (record)
        addTileView({record->lowerLeftCorner(), record->upperRightCorner()});
      else
        tileViews_.append(nullptr);
    }
  }
  for (int i = 0; i < tileViews_.length(); ++i) addTileCaptions(i, is3D, tiles);
  Invalidate(FALSE);
}

void CVrPreviewCtrl::addTileView(const VportsRectangle& place) {
  KxGsDeviceView* view = kernel_->createView();
  view->setViewport(place.lowerLeft, place.upperRight);
  // The border depends on highlightedTile_, which has to be set before the views are added.
  setTileBorder(tileViews_.append(view));
  device_->add(view);
}

void CVrPreviewCtrl::setTileBorder(int tile) {
  KxGsDeviceView* view = tileViews_[tile];
  if (!view) return;
  view->setViewportBorderVisibility(true);
  // CVrPreviewTips reads this weight back and draws its inner frame when it is above 1.
  view->setViewportBorderProperties(borderColor(), tile == highlightedTile_ ? 7 : 1);
}

void CVrPreviewCtrl::addTileCaptions(int tile, bool is3D, const VportsTiles& tiles) {
  if (!interactive) return;
  KxGsDeviceView* view = tileViews_[tile];
  // Appends also for a null view, to keep the indexes in step.
  auto& captions = tileCaptions_.emplace_back(view ? std::make_unique<CVrPreviewTips>(*view) : nullptr);
  if (!view) return;
  if (tile < tiles.length()) {
    captions->setViewCaption(tileViewName(tiles[tile], is3D));
    captions->setVisualStyleCaption(tiles[tile].visualStyle);
  }
  view->add(captions.get(), nullptr);
}

void CVrPreviewCtrl::OnPaint() {
  // Nothing is drawn with it, but it validates the window; otherwise Windows would go on sending
  // WM_PAINT.
  const CPaintDC context(this);
  for (KxGsDeviceView* view : tileViews_) {
    if (!view) continue;
    view->invalidate();
    view->setViewportSplitterBoxVisibility(false);
    view->update();
    view->setViewportSplitterBoxVisibility(true);
  }
}

void CVrPreviewCtrl::OnLButtonDown(UINT, CPoint point) {
  if (!interactive) return;
  for (int i = 0; i < tileViews_.length(); ++i) {
    if (!tileViews_[i] || !tileViews_[i]->isPointInViewport(point.x, point.y)) continue;
    if (i == highlightedTile_) return;
    highlightedTile_ = i;
    for (int other = 0; other < tileViews_.length(); ++other) setTileBorder(other);
    Invalidate(TRUE);
    // Comes last, with the highlight already moved. The views aren't touched afterwards, so the
    // receiver may show another configuration.
    if (onTileChosen) onTileChosen(i);
    return;
  }
}
