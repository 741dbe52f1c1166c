#pragma once

#include <array>
#include <vector>

#include "kxbase/geometry.h"
#include "kxbase/string.h"
#include "kxdb/object_id.h"
#include "kxgi/drawable.h"

// Rows of points.
using PointGrid = std::vector<std::vector<KxGePoint3d>>;

// The group of the drawing surface that shows overlays of tables.
constexpr int kTableOverlayGroup = 33;

// What the user sees on a table while he works with its cells: the frame around those that are selected, row
// numbers and column letters, and frames around linked cells. The host draws it all from here, and takes a
// press on a number or a letter for one on the whole row or column.
class KxGiTableOverlay : public KxGiDrawable {
 public:
  struct Indicator {
    KxString label;
    std::uint32_t color;
    std::uint32_t secondColor;
    std::array<KxGePoint3d, 4> corners;  // along the row at its start, then at its end
  };
  struct LinkMark {
    PointGrid outline;  // the four sides
    PointGrid corners;  // two marks, where the cells begin and at the other end of their first row
  };

  std::array<KxGePoint3d, 16> outline;  // four strips of four corners each: top, right, bottom and left
  bool isLayerLocked = false;
  std::uint32_t baseColor = 0x8DD5FF;
  std::vector<Indicator> rowIndicators;  // of all fragments, one after the other
  std::vector<Indicator> columnIndicators;
  std::vector<LinkMark> linkMarks;
  bool rowsRunDown = false;
  std::array<KxGePoint3d, 4> tableCorners;  // of the selected cells
  std::vector<int> rowCounts;               // that each fragment has indicators for
  KxDbObjectId tableId;                     // null when there is nothing to show
  bool isOutlineValid = false;
  double textHeight = 3.5;
  double textAngle = 0;
  KxGeVector3d textDirection;
  bool isVisible = true;
  std::uint32_t textColor = 0xFFFFFF;
};
