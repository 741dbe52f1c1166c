#pragma once

#include <optional>
#include <stdexcept>
#include <string>

#include "platform/spreadsheets/workbook.h"
#include "strings/composed.h"

// What is wanted of a workbook's file.
struct WorkbookPart {
  std::wstring sheet = {};  // in any case; the first one for an empty name
  std::optional<WorkbookRange> range = {};

  bool isSheet(std::wstring_view name) const { return sheet.empty() || text::readSame(sheet, name); }
};

struct MissingSheet : std::runtime_error {
  MissingSheet() : std::runtime_error("the file has no such sheet") {}
};

// Takes the cells of a sheet as its file tells them, and keeps those that are wanted. A place that no sheet
// has, or too much for any memory, is an exception.
class SheetBuilder {
 public:
  explicit SheetBuilder(const WorkbookPart& wanted);

  // A cell that the file repeats downwards and to the right.
  void put(int row, int column, const WorkbookCell& cell, int rows = 1, int columns = 1);
  // The text of a cell that is there already.
  void setText(int row, int column, const std::wstring& text);
  // A formula whose result nobody has worked out.
  void putFormula(int row, int column);
  // The result of a formula. Some programs store the same for all formulas and leave the rest to others;
  // where no formula has a real result, none has one.
  void putResult(int row, int column, const WorkbookCell& cell, bool isReal);
  // To be called behind the last cell.
  void finishFormulas();
  void hideRows(int row, int count);
  void hideColumns(int column, int count);
  void setRowHeight(int row, int count, double points);
  void setColumnWidth(int column, int count, double points);
  void merge(const WorkbookRange& range);

  // Whether the row lies behind all that are wanted.
  bool isBehind(int row) const { return row > range_.lastRow; }
  bool isWanted(int row, int column) const { return range_.has(row, column); }

  WorkbookSheet sheet;

 private:
  void count(std::size_t cells, std::size_t letters);

  const WorkbookRange range_;
  std::size_t cells_ = 0, letters_ = 0;
  bool hasRealResults_ = false;
  std::vector<std::pair<int, int>> doubtful_;
};
