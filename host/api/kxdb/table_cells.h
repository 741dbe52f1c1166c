#pragma once

#include "kxbase/array.h"
#include "kxdb/cell_range.h"
#include "kxdb/color.h"
#include "kxdb/value.h"

// What the rows, the columns and the cells of a table hold.

namespace KxDb {
enum CellContentType : int { kCellContentValue = 1, kCellContentField = 2, kCellContentBlock = 4 };
enum CellBackground : int { kCellBackgroundOfStyle = 0, kCellBackgroundNone = 1, kCellBackgroundColor = 2 };
enum CellMargin : int {
  kCellMarginTop = 1,
  kCellMarginLeft = 2,
  kCellMarginBottom = 4,
  kCellMarginRight = 8,
  kCellMarginHorzSpacing = 16,  // between several contents
  kCellMarginVertSpacing = 32
};

// How several contents of a cell stand: beside one another for as long as there is room, all side by side, or
// one below the other.
enum CellContentLayout : int {
  kCellLayoutFlow = 1,
  kCellLayoutStackedHorizontal = 2,
  kCellLayoutStackedVertical = 4
};
enum GridLine : int { kGridLineTop = 1, kGridLineBottom = 4, kGridLineLeft = 8, kGridLineRight = 32 };

// Bits.
using CellState = int;
constexpr CellState kCellContentLocked = 1;
constexpr CellState kCellLinked = 4;
constexpr CellState kCellFormatLocked = 16;
// What cells have of their own.
constexpr int kOverridesAlignment = 16;
constexpr int kOverridesColor = 64;
constexpr int kOverridesTextHeight = 128;
constexpr int kOverridesGridLine = 1;
}  // namespace KxDb

// How a line between cells looks.
struct KxGridProperty {
  KxCmColor color = KxCmColor(KxCmEntityColor::kByBlock);
  bool isVisible = true;

  friend bool operator==(const KxGridProperty&, const KxGridProperty&) = default;
};

struct KxDbCellEdge {
  KxDb::GridLine line = KxDb::kGridLineTop;
  KxGridProperty look = {};
};

struct KxDbCellContent {
  KxDb::CellContentType type = KxDb::kCellContentValue;
  KxValue value;  // also what a field gave last, for a copy without it
  KxDbHardOwnerId field;
  KxDbHardPointerId block;
  double textHeight = 0;  // that of the cell's style unless it is above 0
  KxCmColor color = KxCmColor(KxCmEntityColor::kByBlock);
  double scale = 1;
  double rotation = 0;
  bool isAutoScaled = false;  // a block as large as its cell has room for
};

struct KxDbCellMargin {
  KxDb::CellMargin kind = KxDb::kCellMarginTop;
  double size = 0;

  friend bool operator==(const KxDbCellMargin&, const KxDbCellMargin&) = default;
};

// A cell that has something of its own.
struct KxDbTableCell {
  int row = 0;
  int column = 0;
  KxDb::CellState state = 0;
  KxString style;
  int alignment = 0;  // from 1 for the upper left to 9; 0 for that of the style
  KxDb::CellBackground background = KxDb::kCellBackgroundOfStyle;
  KxCmColor backgroundColor;
  KxArray<KxDbCellMargin> margins = KxArray<KxDbCellMargin>();
  int dataType = KxValue::kGeneral;
  int unitType = KxValue::kNoUnit;
  KxString format;
  KxArray<KxDbCellContent> contents = KxArray<KxDbCellContent>();
  KxDb::CellContentLayout contentLayout = KxDb::kCellLayoutFlow;
  KxArray<KxDbCellEdge> edges = KxArray<KxDbCellEdge>();
};

// A row or a column.
struct KxDbTableLine {
  double size = 1;
  KxString style;
};

struct KxDbTableLink {
  KxDbHardPointerId link;
  KxCellRange range;

  friend bool operator==(const KxDbTableLink&, const KxDbTableLink&) = default;
};
