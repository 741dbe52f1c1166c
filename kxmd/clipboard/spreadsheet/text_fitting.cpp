/*
 * Breaks the texts of read cells into lines that fit their cells, and raises rows where the lines
 * need more height. For each cell its font is selected first, then the box is measured, then the
 * text is wrapped. Column widths and row heights are changed in place, so later cells are measured
 * against what earlier ones have left. Only when all cells are done are the sizes divided into the
 * table's units, so a second call would shrink them again.
 */
#include <cmath>

#include "clipboard/spreadsheet/screen_context.h"
#include "clipboard/spreadsheet/sheet_layout.h"
#include "strings/characters.h"

// Texts of copied cells, measured in the fonts that they have there.

namespace {

// A cell's font in a device context.
class SelectedFont {
 public:
  SelectedFont(HDC context, const LOGFONTW& font)
      : context_(context), font_(CreateFontIndirectW(&font)), before_(SelectObject(context, font_)) {}
  // The old font goes back first, because a font can't be deleted while a context has it selected.
  ~SelectedFont() {
    SelectObject(context_, before_);
    DeleteObject(font_);
  }
  SelectedFont(const SelectedFont&) = delete;
  SelectedFont& operator=(const SelectedFont&) = delete;

 private:
  const HDC context_;
  const HFONT font_;
  // Stays behind the font, since members are initialised in this order and the font must exist to
  // be selected.
  const HGDIOBJ before_;
};

class PixelMapping {
 public:
  // In this mode a unit is one pixel, so text widths can be compared with the column widths.
  explicit PixelMapping(HDC context) : context_(context), before_(SetMapMode(context, MM_TEXT)) {}
  ~PixelMapping() { SetMapMode(context_, before_); }
  PixelMapping(const PixelMapping&) = delete;
  PixelMapping& operator=(const PixelMapping&) = delete;

 private:
  const HDC context_;
  const int before_;
};

struct CellBox {
  double width;  // that the text can use
  double height;
  int emptyRows;  // rows without a height
  double widthFactor;
};

int widthOf(HDC context, std::wstring_view text) {
  SIZE size{};
  GetTextExtentPoint32W(context, text.data(), static_cast<int>(text.size()), &size);
  return size.cx;
}

// Needs the cell's font selected in the context. Without any width or height there is no box. A
// column 100 wide and a row 30 high give the factor 0.845 - 0.01 = 0.835, the usable width 98 *
// 0.835 = 81.83 and the height 22.
std::optional<CellBox> measureCellBox(HDC context, SheetData& data, int row, int column) {
  TEXTMETRICW metrics;
  GetTextMetricsW(context, &metrics);
  double& own = data.widthOf(column);
  // The column stays widened for the cells after this one. A width of 0 means unknown and is kept.
  if (own > 0) own = std::max(own, 2.0 * metrics.tmMaxCharWidth);
  const SheetCell& cell = data.at(row, column);
  double width = 0, height = 0;
  int emptyRows = 0;
  for (int i = row; i < std::min(row + cell.rowSpan, data.rowCount); ++i) {
    height += data.heightOf(i);
    if (data.heightOf(i) == 0) ++emptyRows;
  }
  for (int i = column; i < std::min(column + cell.columnSpan, data.columnCount); ++i)
    width += data.widthOf(i);
  if (width == 0 || height == 0) return std::nullopt;
  constexpr double kFactor = 0.845, kMarginX = 2, kMarginY = 8;
  const double factor = kFactor - 1 / width;
  return CellBox{(width - kMarginX) * factor, height - kMarginY, emptyRows, factor};
}

// Letters are told by having two cases, so scripts without case, such as Chinese, can be broken
// after each character.
bool isWordCharacter(wchar_t c) { return text::isDigit(c) || text::toUpper(c) != text::toLower(c); }

// Where a line that is too long by its last character ends; words stay whole where there is a place before
// them.
std::size_t breakBefore(std::wstring_view line, wchar_t next) {
  if (!isWordCharacter(next) || line.size() < 2) return line.size();
  // "hello wor" before an "l" is cut after the space, at 6. A single word that is too long is cut
  // where the room ends.
  for (std::size_t i = line.size(); i > 1; --i)
    if (!isWordCharacter(line[i - 1])) return i;
  return line.size();
}

// How many characters fit; one always does. Texts come from others and may be long.
std::size_t longestFitting(HDC context, std::wstring_view line, double width) {
  // Doubles the length until it is too wide, then halves the gap, so that a long text needs few
  // measurements. When 11 of 40 characters fit, 2, 4 and 8 pass and 16 fails, then 12 fails and 10
  // and 11 pass.
  std::size_t fits = 1, tooLong = 2;
  while (tooLong <= line.size() && widthOf(context, line.substr(0, tooLong)) <= width)
    fits = std::exchange(tooLong, tooLong * 2);
  // One past the end counts as too long, so the whole line can still be the answer. An empty line
  // gives 0.
  tooLong = std::min(tooLong, line.size() + 1);
  while (fits + 1 < tooLong) {
    const std::size_t middle = fits + (tooLong - fits) / 2;
    (widthOf(context, line.substr(0, middle)) <= width ? fits : tooLong) = middle;
  }
  return std::min(fits, line.size());
}

// Answers the number of lines.
int wrap(HDC context, std::wstring& text, double width) {
  std::wstring wrapped;
  int lines = 1;
  // The rest is a view into the text, which therefore must not change before the last line is
  // found.
  for (std::wstring_view rest = text;; ++lines) {
    const std::size_t end = std::min(rest.find(L'\n'), rest.size());
    const std::size_t fits = longestFitting(context, rest.substr(0, end), width);
    if (fits == rest.size()) {
      text = wrapped.append(rest);
      return lines;
    }
    // A line that ends at its own line feed has the mark put in its place; any other break adds
    // the mark and drops no character.
    const std::size_t length = fits == end ? end : breakBefore(rest.substr(0, fits), rest[fits]);
    wrapped += rest.substr(0, length);
    wrapped += kWrapMark;
    rest.remove_prefix(length + (fits == end ? 1 : 0));
  }
}

void wrapCellText(HDC context, SheetData& data, int row, int column, const CellBox& box) {
  SheetCell& cell = data.at(row, column);
  if (widthOf(context, cell.text) <= box.width) return;
  const int lines = wrap(context, cell.text, box.width);
  constexpr double kLineHeight = 1.6666666666666667;
  // A negative lfHeight is the height of the characters, hence the sign. With -16, the factor
  // 0.835 and 3 lines this needs 66.8 pixels; a box of 22 lacks 44.8, which its rows share
  // equally.
  const double needed = -cell.font.lfHeight * box.widthFactor * lines * kLineHeight;
  const int filled = cell.rowSpan - box.emptyRows;
  // Rows without a height get no share, and with none left there would be a division by zero.
  if (needed <= box.height || filled < 1) return;
  for (int i = row; i < std::min(row + cell.rowSpan, data.rowCount); ++i)
    if (data.heightOf(i) > 0) data.heightOf(i) += (needed - box.height) / filled;
}

}  // namespace

void fitCellTexts(SheetData& data) {
  {
    const ScreenContext context;
    const PixelMapping pixels(context);
    for (int row = 0; row < data.rowCount; ++row)
      for (int column = 0; column < data.columnCount; ++column) {
        const SheetCell& cell = data.at(row, column);
        if (cell.kind != SheetCellKind::Read) continue;
        // Has to come before the measuring, which reads the metrics of the selected font.
        const SelectedFont font(context, cell.font);
        if (const auto box = measureCellBox(context, data, row, column))
          wrapCellText(context, data, row, column, *box);
      }
  }
  constexpr double kSizeDivisor = 100;
  for (double& height : data.rowHeights) height /= kSizeDivisor;
  for (double& width : data.columnWidths) width /= kSizeDivisor;
}
