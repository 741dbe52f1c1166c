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
  ~SelectedFont() {
    SelectObject(context_, before_);
    DeleteObject(font_);
  }
  SelectedFont(const SelectedFont&) = delete;
  SelectedFont& operator=(const SelectedFont&) = delete;

 private:
  const HDC context_;
  const HFONT font_;
  const HGDIOBJ before_;
};

class PixelMapping {
 public:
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
};

int widthOf(HDC context, std::wstring_view text) {
  SIZE size{};
  GetTextExtentPoint32W(context, text.data(), static_cast<int>(text.size()), &size);
  return size.cx;
}

std::optional<CellBox> measureCellBox(HDC context, SheetData& data, int row, int column) {
  TEXTMETRICW metrics;
  GetTextMetricsW(context, &metrics);
  double& own = data.widthOf(column);
  if (own > 0) own = std::max(own, 2.0 * metrics.tmMaxCharWidth);
  SheetCell& cell = data.at(row, column);
  double width = 0, height = 0;
  int emptyRows = 0;
  for (int i = row; i < std::min(row + cell.spanOrOriginRow, data.rowCount); ++i) {
    height += data.heightOf(i);
    if (data.heightOf(i) == 0) ++emptyRows;
  }
  for (int i = column; i < std::min(column + cell.spanOrOriginColumn, data.columnCount); ++i)
    width += data.widthOf(i);
  if (width == 0 || height == 0) return std::nullopt;
  constexpr double kFactor = 0.845, kMarginX = 2, kMarginY = 8;
  cell.widthFactor = kFactor - 1 / width;
  return CellBox{(width - kMarginX) * cell.widthFactor, height - kMarginY, emptyRows};
}

bool isWordCharacter(wchar_t c) { return text::isDigit(c) || text::toUpper(c) != text::toLower(c); }

// Where a line that is too long by its last character ends; words stay whole where there is a place before
// them.
std::size_t breakBefore(std::wstring_view line, wchar_t next) {
  if (!isWordCharacter(next) || line.size() < 2) return line.size();
  for (std::size_t i = line.size(); i > 1; --i)
    if (!isWordCharacter(line[i - 1])) return i;
  return line.size();
}

// Answers the number of lines.
int wrap(HDC context, std::wstring& text, double width) {
  std::wstring wrapped;
  int lines = 1;
  std::size_t start = 0;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const std::wstring_view line = std::wstring_view(text).substr(start, i - start);
    const bool isEnd = text[i] == L'\n';
    if (!isEnd &&
        (line.empty() || widthOf(context, std::wstring_view(text).substr(start, i - start + 1)) <= width))
      continue;
    const std::size_t length = isEnd ? line.size() : breakBefore(line, text[i]);
    wrapped += line.substr(0, length);
    wrapped += kWrapMark;
    ++lines;
    start += length + (isEnd ? 1 : 0);
    // The characters of a word that moved are measured anew.
    i = start - 1;
  }
  text = wrapped + text.substr(start);
  return lines;
}

void wrapCellText(HDC context, SheetData& data, int row, int column, const CellBox& box) {
  SheetCell& cell = data.at(row, column);
  if (widthOf(context, cell.text) <= box.width) return;
  const int lines = wrap(context, cell.text, box.width);
  constexpr double kLineHeight = 1.6666666666666667;
  const double needed = -cell.font.lfHeight * cell.widthFactor * lines * kLineHeight;
  const int filled = cell.spanOrOriginRow - box.emptyRows;
  if (needed <= box.height || filled < 1) return;
  for (int i = row; i < std::min(row + cell.spanOrOriginRow, data.rowCount); ++i)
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
        const SelectedFont font(context, cell.font);
        if (const auto box = measureCellBox(context, data, row, column))
          wrapCellText(context, data, row, column, *box);
      }
  }
  constexpr double kSizeDivisor = 100;
  for (double& height : data.rowHeights) height /= kSizeDivisor;
  for (double& width : data.columnWidths) width /= kSizeDivisor;
}
