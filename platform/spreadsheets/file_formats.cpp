/*
 * Turns the styles that orcus has read from a workbook's file into WorkbookFormat objects.
 * FileFormats::at keeps one for each index and calls make when it has none yet, so cells with the
 * same index share one object. make follows the places that a cell format holds for its font and
 * fill, and translates alignments and colours with the helpers here. numberFormat looks in the
 * file's own list and, where formats go by number, in a fixed table after that. The styles are
 * held by reference and must outlive the FileFormats.
 */
#include "platform/spreadsheets/file_formats.h"

#include "strings/characters.h"

namespace {

namespace sheets = orcus::spreadsheet;

// Formats that files name by number alone.
const wchar_t* knownFormat(std::size_t number) {
  static const std::map<std::size_t, const wchar_t*> formats = {{1, L"0"},
                                                                {2, L"0.00"},
                                                                {3, L"#,##0"},
                                                                {4, L"#,##0.00"},
                                                                {9, L"0%"},
                                                                {10, L"0.00%"},
                                                                {11, L"0.00E+00"},
                                                                {14, L"yyyy/m/d"},
                                                                {15, L"d-mmm-yy"},
                                                                {16, L"d-mmm"},
                                                                {17, L"mmm-yy"},
                                                                {18, L"h:mm AM/PM"},
                                                                {19, L"h:mm:ss AM/PM"},
                                                                {20, L"h:mm"},
                                                                {21, L"h:mm:ss"},
                                                                {22, L"yyyy/m/d h:mm"},
                                                                {37, L"#,##0 ;(#,##0)"},
                                                                {39, L"#,##0.00;(#,##0.00)"},
                                                                {45, L"mm:ss"},
                                                                {46, L"[h]:mm:ss"},
                                                                {49, L"@"}};
  // A number outside the table gives an empty text rather than null, since numberFormat builds a
  // std::wstring from the answer.
  const auto found = formats.find(number);
  return found == formats.end() ? L"" : found->second;
}

int horizontalOf(sheets::hor_alignment_t alignment) {
  switch (alignment) {
    case sheets::hor_alignment_t::left:
      return kLeft;
    case sheets::hor_alignment_t::center:
      return kCenter;
    case sheets::hor_alignment_t::right:
      return kRight;
    case sheets::hor_alignment_t::justified:
      return kJustified;
    case sheets::hor_alignment_t::distributed:
      return kDistributed;
    default:
      return kGeneralAlignment;
  }
}

int verticalOf(sheets::ver_alignment_t alignment) {
  switch (alignment) {
    case sheets::ver_alignment_t::top:
      return kTop;
    case sheets::ver_alignment_t::middle:
      // Shares kCenter with the horizontal alignments, so the value has its meaning only together
      // with the field that it is stored in.
      return kCenter;
    case sheets::ver_alignment_t::justified:
      return kJustified;
    case sheets::ver_alignment_t::distributed:
      return kDistributed;
    default:
      return kBottom;
  }
}

COLORREF colorOf(const sheets::color_t& color) { return RGB(color.red, color.green, color.blue); }

}  // namespace

std::shared_ptr<const WorkbookFormat> FileFormats::make(std::size_t index) const {
  auto format = std::make_shared<WorkbookFormat>();
  const sheets::cell_format_t* cell = styles_.get_cell_format(index);
  // An index that the styles don't have gives a format with its defaults and not null, so at()
  // keeps it and doesn't make it again.
  if (!cell) return format;
  if (const sheets::font_t* font = styles_.get_font(cell->font)) {
    // An empty name or a size of 0 leaves the default of WorkbookFormat.
    if (!font->name.empty()) format->fontName = text::fromUtf8(font->name);
    if (font->size > 0) format->fontSize = font->size;
    format->isBold = font->bold;
    format->isItalic = font->italic;
    format->isStruckOut = font->strikethrough_style != sheets::strikethrough_style_t::none;
    const bool isDouble = font->underline_style == sheets::underline_t::double_line ||
                          font->underline_style == sheets::underline_t::double_accounting;
    // 0 for none, 2 for the two double styles and 1 for whatever else, so a single accounting
    // underline counts as 1.
    format->underlines = font->underline_style == sheets::underline_t::none ? 0 : isDouble ? 2 : 1;
    format->fontColor = colorOf(font->color);
  }
  const sheets::fill_t* fill = styles_.get_fill(cell->fill);
  // In a solid pattern the foreground colour is the one that covers the cell. Other patterns leave
  // the format without a fill.
  if (fill && fill->pattern_type == sheets::fill_pattern_t::solid) {
    format->hasFill = true;
    format->fill = colorOf(fill->fg_color);
  }
  format->numberFormat = numberFormat(cell->number_format);
  format->horizontal = horizontalOf(cell->hor_align);
  format->vertical = verticalOf(cell->ver_align);
  return format;
}

std::wstring FileFormats::numberFormat(std::size_t named) const {
  if (numbers_ == NumberFormats::ByPlace) {
    // Here the number is an index into the file's list, and one without an entry gives an empty
    // text.
    const sheets::number_format_t* format = styles_.get_number_format(named);
    return format ? text::fromUtf8(format->format_string) : L"";
  }
  // The file's own entries come first, so one that gives 14 another text wins over the yyyy/m/d of
  // the table. Of entries with the same number, the first is taken.
  for (std::size_t i = 0; i < styles_.get_number_format_count(); ++i)
    if (styles_.get_number_format(i)->identifier == named)
      return text::fromUtf8(styles_.get_number_format(i)->format_string);
  return knownFormat(named);
}
