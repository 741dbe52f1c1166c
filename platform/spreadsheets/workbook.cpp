/*
 * Looks up cells and sizes in a sheet that stores just what differs from the usual: what its maps
 * lack gets a default here, and the lookups add nothing to them. A cell's text depends on the type
 * of its value and on the number format of its look.
 */
#include "platform/spreadsheets/workbook.h"

#include <algorithm>

#include "platform/spreadsheets/number_text.h"

namespace {

constexpr double kUsualWidth = 54, kUsualHeight = 13.5;

double sizeOf(const std::map<int, double>& sizes, int index, double usual) {
  const auto found = sizes.find(index);
  return found == sizes.end() ? usual : found->second;
}

}  // namespace

const WorkbookFormat& WorkbookCell::look() const {
  static const WorkbookFormat usual;
  return format ? *format : usual;
}

std::wstring WorkbookCell::text() const {
  if (const auto* text = std::get_if<std::wstring>(&value)) return formattedText(*text, look().numberFormat);
  if (const auto* number = std::get_if<double>(&value)) return numberText(*number, look().numberFormat);
  if (const auto* truth = std::get_if<bool>(&value)) return *truth ? L"TRUE" : L"FALSE";
  return L"";
}

WorkbookCell WorkbookSheet::cell(int row, int column) const {
  const auto found = cells.find({row, column});
  return found == cells.end() ? WorkbookCell() : found->second;
}

double WorkbookSheet::columnWidth(int column) const { return sizeOf(columnWidths, column, kUsualWidth); }
double WorkbookSheet::rowHeight(int row) const { return sizeOf(rowHeights, row, kUsualHeight); }

WorkbookRange WorkbookSheet::used() const {
  if (cells.empty()) return {};
  // Keys are ordered by row first, so the first and the last give the rows. The columns start
  // inside out and need all cells: (2, 5) and (4, 1) give rows 2 to 4 and columns 1 to 5.
  WorkbookRange all{cells.begin()->first.first, kMostColumns, cells.rbegin()->first.first, 0};
  for (const auto& [place, cell] : cells) {
    all.firstColumn = std::min(all.firstColumn, place.second);
    all.lastColumn = std::max(all.lastColumn, place.second);
  }
  return all;
}

WorkbookRange WorkbookSheet::block(int row, int column) const {
  for (const WorkbookRange& range : merged)
    if (range.has(row, column)) return range;
  return {row, column, row, column};
}
