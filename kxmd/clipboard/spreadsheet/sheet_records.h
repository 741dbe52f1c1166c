#pragma once

#include <optional>
#include <vector>

#include "kxbase/string.h"
#include "win/gdi.h"

// What is known of copied cells before they become a table. Rows and columns count from 0.

// All sides belong to it.
struct MergeRange {
  int firstRow = 0;
  int lastRow = 0;
  int firstColumn = 0;
  int lastColumn = 0;

  friend bool operator==(const MergeRange&, const MergeRange&) = default;
};

// As an XML spreadsheet has them.
struct XmlStyle {
  KxString parentId;
  KxString vertical, horizontal;  // "Top", "Center", "Bottom", "Left", "Right" and others
  int rotation = 0;               // in degrees
  int underline = 0;              // so many lines
  bool isBold = false;
  bool isItalic = false;
  KxString fontName;
  double fontSize = 11;
  COLORREF fontColor = 0;
  COLORREF interiorColor = 0xFFFFFF;
  bool hasInteriorColor = false;
  KxString numberFormat;
};

enum class XmlDataType { String = 0, Number = 1, DateTime = 2, Boolean = 3, Other = 9 };

struct XmlCell {
  XmlDataType type = XmlDataType::String;
  KxString styleId = L"Default";
  KxString text;
  double number = 0;
  double date = 2;  // in days since 1899-12-30
};

struct XmlSheet {
  int rowCount = 0;
  int columnCount = 0;
  std::vector<double> columnWidths, rowHeights;  // in points
  std::vector<KxString> columnStyleIds;
  std::vector<std::vector<XmlCell>> cells;  // by rows
};

// As a spreadsheet program tells them.
enum class SheetCellKind : short {
  NotRead = 0,
  BelowFirst = 1,   // covered, in the first column of a merged area
  BesideFirst = 2,  // covered, in its first row
  Covered = 3,
  Read = 4
};

struct SheetCell {
  std::wstring text;
  std::optional<double> number = std::nullopt;  // that the text shows
  LOGFONTW font{.lfHeight = 0, .lfWeight = 0, .lfCharSet = 0};
  COLORREF fontColor = 0;
  COLORREF backgroundColor = 0;
  SheetCellKind kind = SheetCellKind::NotRead;
  int rowSpan = 1;  // of a read cell's area
  int columnSpan = 1;
  int horizontal = 0;  // numbers of the program's own
  int vertical = 0;
  int rotation = 0;  // in degrees
};

struct SheetData {
  SheetData(int rows, int columns);

  bool has(int row, int column) const {
    return row >= 0 && row < rowCount && column >= 0 && column < columnCount;
  }
  SheetCell& at(int row, int column) {
    return cells[static_cast<std::size_t>(row)][static_cast<std::size_t>(column)];
  }
  double& widthOf(int column) { return columnWidths[static_cast<std::size_t>(column)]; }
  double& heightOf(int row) { return rowHeights[static_cast<std::size_t>(row)]; }

  int rowCount;
  int columnCount;
  std::vector<std::vector<SheetCell>> cells;     // by rows
  std::vector<double> columnWidths, rowHeights;  // in pixels; 0 when not known yet
  std::vector<int> hiddenRows, hiddenColumns;    // in ascending order
};
