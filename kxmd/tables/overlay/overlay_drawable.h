#pragma once

#include "kxgi/table_overlay.h"
#include "tables/cells/cell_geometry.h"

// Makes room where the grid is too small; false for a negative place.
bool setGridPoint(int row, int column, const KxGePoint3d& point, PointGrid& grid);

// The overlay as this module fills it.
class CTableCellDrawable : public KxGiTableOverlay {
 public:
  // Leaves the outline and all single values. Indicators have the colour that the user has chosen by then.
  void reset();
  void addIndicator(const std::array<KxGePoint3d, 4>& corners, const KxString& label, bool isRow);

 protected:
  unsigned subSetAttributes(KxGiSubEntityTraits*) override { return 0; }
  bool subWorldDraw(KxGiWorldDraw*) override { return true; }
  void subViewportDraw(KxGiViewportDraw*) override {}

 private:
  std::uint32_t labelColor_ = 0;
};

// The corners of a band around a segment, which is longer than that by half its width at both ends: first
// those on the left of who goes along it, then the others.
std::array<KxGePoint3d, 4> segmentBand(const KxGeVector3d& normal, const KxGePoint3d& start,
                                       const KxGePoint3d& end, double width);

// Adds a frame for each part of the linked cells that a fragment shows as its own.
void computeDataLinkMarks(const KxDbTable& table, CTableCellDrawable& drawable);

// The first content of a cell that isn't a block, or the place for a new one behind the blocks.
int firstTextContentIndex(KxDbObjectId tableId, int row, int column);
