#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "afx/controls.h"
#include "kxgi/context.h"
#include "kxgs/device.h"
#include "view/vports/preview_tips.h"
#include "view/vports/tile.h"
#include "view/vports/tiling.h"

// Shows the viewports of a configuration with what they are to show. One of them is chosen.
class CVrPreviewCtrl : public CButton {
 public:
  ~CVrPreviewCtrl() override;

  // One to four tiles, or with 0 those of viewports that there are.
  void showConfiguration(int tileCount, int arrangement, int tileToHighlight, bool is3D,
                         const VportsTiles& tiles);
  void clearTiles();

  int highlightedTile() const { return highlightedTile_; }
  // Null when there is no such tile, and for a preview that only shows.
  CVrPreviewTips* captionsOf(int tile) const;

  bool interactive = true;
  std::function<void(int tile)> onTileChosen;  // by a click

 protected:
  void OnPaint();
  void OnLButtonDown(UINT flags, CPoint point);

  DECLARE_MESSAGE_MAP()

 private:
  void connect();
  void addTileView(const VportsRectangle& place);
  void addTileCaptions(int tile, bool is3D, const VportsTiles& tiles);
  void setTileBorder(int tile);

  KxGsManagerEx* manager_ = nullptr;
  KxGsGraphicsKernel* kernel_ = nullptr;
  KxGiContextForDbDatabase context_;
  KxGsDevice* device_ = nullptr;
  KxGsModel* model_ = nullptr;
  int highlightedTile_ = 0;
  // By tile. Of a viewport that can't be read both are null.
  KxArray<KxGsDeviceView*> tileViews_;
  std::vector<std::unique_ptr<CVrPreviewTips>> tileCaptions_;
};
