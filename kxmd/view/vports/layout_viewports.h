#pragma once

#include "kxbase/geometry.h"
#include "kxbase/string.h"
#include "view/vports/tile.h"
#include "view/vports/tiling.h"

class KxDbDatabase;

// Puts viewports onto a layout, into an area that the user gives.
class CVrDiaVportsSpace {
 public:
  // One to four viewports, or with 0 those of a configuration of model space: the active one when it has no
  // name.
  CVrDiaVportsSpace(int viewportCount, int arrangement, double gap, const KxString& configurationName,
                    bool setup3D, const VportsTiles& tiles);
  virtual ~CVrDiaVportsSpace();
  CVrDiaVportsSpace(const CVrDiaVportsSpace&) = delete;
  CVrDiaVportsSpace& operator=(const CVrDiaVportsSpace&) = delete;

  void run();

 private:
  // Both corners are in the user's coordinate system.
  bool askForArea();
  void fitToPrintableArea();
  void createLayoutViewports() const;
  KxArray<VportsRectangle> collectNamedRectangles(const VportsRectangle& area,
                                                  KxArray<KxDbObjectId>& sources) const;
  // Looks as the tile says, or as the viewport of model space when there is none.
  void createLayoutViewport(const VportsTile* tile, const VportsRectangle& place, KxDbObjectId source) const;

  const int viewportCount_;
  const int arrangement_;
  const double gap_;
  const KxString configurationName_;
  const bool setup3D_;
  const VportsTiles tiles_;
  KxDbDatabase* const database_;
  KxGePoint3d firstCorner_;
  KxGePoint3d oppositeCorner_;
};
