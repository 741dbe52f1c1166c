#pragma once

#include <array>
#include <vector>

#include "kxdb/object_id.h"
#include "kxgi/drawable.h"
#include "tables/cells/cell_geometry.h"

// Rows of points.
using PointGrid = std::vector<std::vector<KxGePoint3d>>;
// Makes room where the grid is too small; false for a negative place.
bool setGridPoint(int row, int column, const KxGePoint3d& point, PointGrid& grid);

// What the user sees on a table while he edits it: the frame around the selected cells, row numbers and
// column letters, and frames around linked cells. The host draws it all from here.
class CTableCellDrawable : public KxGiDrawable {
 public:
  static constexpr std::uint32_t kBaseColor = 0x8DD5FF;

  struct Indicator {
    KxString label;
    std::uint32_t color;
    std::uint32_t secondColor;
    std::array<KxGePoint3d, 4> corners;
  };
  struct LinkMark {
    PointGrid outline;  // the four sides
    PointGrid corners;  // two marks, where the cells begin and at the other end of their first row
  };

  // Leaves the outline and all single values.
  void reset();
  void addIndicator(const std::array<KxGePoint3d, 4>& corners, const KxString& label, bool isRow);

  std::array<KxGePoint3d, 16> outline;  // four strips of four corners each
  bool isLayerLocked = false;
  std::uint32_t baseColor = kBaseColor;
  std::vector<Indicator> rowIndicators;
  std::vector<Indicator> columnIndicators;
  std::vector<LinkMark> linkMarks;
  bool rowsRunDown = false;
  std::array<KxGePoint3d, 4> tableCorners;
  std::vector<int> rowCounts;  // that each fragment has indicators for
  KxDbObjectId tableId;
  bool isOutlineValid = false;
  double textHeight = 3.5;
  double textAngle = 0;
  KxGeVector3d textDirection;
  bool isVisible = true;
  std::uint32_t textColor = 0xFFFFFF;

 protected:
  unsigned subSetAttributes(KxGiSubEntityTraits*) override { return 0; }
  bool subWorldDraw(KxGiWorldDraw*) override { return true; }
  void subViewportDraw(KxGiViewportDraw*) override {}
};

// The corners of a band around a segment, which is longer than that by half its width at both ends: first
// those on the left of who goes along it, then the others.
std::array<KxGePoint3d, 4> segmentBand(const KxGeVector3d& normal, const KxGePoint3d& start,
                                       const KxGePoint3d& end, double width);

// Adds a frame for each part of the linked cells that a fragment shows as its own.
void computeDataLinkMarks(const KxDbTable& table, CTableCellDrawable& drawable);

// The first content of a cell that isn't a block, or the place for a new one behind the blocks.
int firstTextContentIndex(KxDbObjectId tableId, int row, int column);
