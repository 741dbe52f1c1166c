#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <variant>
#include <vector>

#include "win/gdi.h"

// What a spreadsheet program has of a file. Rows and columns count from 0, lengths are in points.

// Numbers by which such a program knows how a cell's text stands.
enum SheetAlignment : int {
  kGeneralAlignment = 1,
  kAcrossSelection = 7,
  kBottom = -4107,
  kCenter = -4108,
  kDistributed = -4117,
  kJustified = -4130,
  kLeft = -4131,
  kRight = -4152,
  kTop = -4160
};

struct WorkbookFormat {
  std::wstring fontName = L"Calibri";
  double fontSize = 11;
  bool isBold = false;
  bool isItalic = false;
  bool isStruckOut = false;
  int underlines = 0;
  COLORREF fontColor = 0;
  COLORREF fill = 0xFFFFFF;
  bool hasFill = false;
  int horizontal = kGeneralAlignment;
  int vertical = kBottom;
  int rotation = 0;  // in degrees
  std::wstring numberFormat = {};
};

struct WorkbookCell {
  std::variant<std::monostate, std::wstring, double, bool> value = {};
  std::shared_ptr<const WorkbookFormat> format = {};  // none for that of all cells
  std::optional<double> shownNumber = {};             // by a text

  const WorkbookFormat& look() const;
  // As the cell shows it when it is wide enough.
  std::wstring text() const;
};

struct WorkbookRange {
  int firstRow = 0;
  int firstColumn = 0;
  int lastRow = 0;
  int lastColumn = 0;

  int rows() const { return lastRow - firstRow + 1; }
  int columns() const { return lastColumn - firstColumn + 1; }
  bool has(int row, int column) const {
    return row >= firstRow && row <= lastRow && column >= firstColumn && column <= lastColumn;
  }
};

struct WorkbookSheet {
  static constexpr int kMostRows = 1'048'576, kMostColumns = 16'384;

  std::wstring name = L"Sheet1";
  std::map<std::pair<int, int>, WorkbookCell> cells = {};
  std::vector<WorkbookRange> merged = {};
  std::map<int, double> columnWidths = {};  // that aren't the usual one
  std::map<int, double> rowHeights = {};
  std::set<int> hiddenRows = {};
  std::set<int> hiddenColumns = {};
  std::set<std::pair<int, int>> withoutResults = {};  // formulas that nobody has worked out yet

  WorkbookCell cell(int row, int column) const;
  double columnWidth(int column) const;
  double rowHeight(int row) const;
  // From the first to the last cell that has anything; A1 when none has.
  WorkbookRange used() const;
  // The block that the cell belongs to, or the cell alone.
  WorkbookRange block(int row, int column) const;
};

struct Workbook {
  std::vector<WorkbookSheet> sheets = {};
  bool hasMacros = false;
};
