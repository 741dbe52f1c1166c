#include "platform/spreadsheets/workbook_file.h"

#include <ctime>
#include <iostream>
#include <orcus/format_detection.hpp>
#include <orcus/measurement.hpp>
#include <orcus/orcus_ods.hpp>
#include <orcus/orcus_xls_xml.hpp>
#include <orcus/orcus_xlsx.hpp>
#include <orcus/spreadsheet/document.hpp>
#include <orcus/spreadsheet/factory.hpp>
#include <orcus/spreadsheet/styles.hpp>
#include <stdexcept>

#include "platform/spreadsheets/compound_file.h"
#include "strings/characters.h"

#include <ixion/model_context.hpp>

namespace {

namespace sheets = orcus::spreadsheet;

constexpr std::size_t kMostCells = 1'000'000;
constexpr int kMostInRange = 10'000;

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

double pointsOf(double length, orcus::length_unit_t unit) {
  constexpr double kTwipsOfPoint = 20;
  return orcus::convert(length, unit, orcus::length_unit_t::twip) / kTwipsOfPoint;
}

// How cells name their number formats: by their places, or by numbers that the formats have themselves.
enum class NumberFormats { ByPlace, ByNumber };

// The formats of a file, each made once.
class Formats {
 public:
  Formats(const sheets::styles& styles, NumberFormats numbers) : styles_(styles), numbers_(numbers) {}

  std::shared_ptr<const WorkbookFormat> at(std::size_t index) {
    auto& made = made_[index];
    if (!made) made = make(index);
    return made;
  }

 private:
  std::shared_ptr<const WorkbookFormat> make(std::size_t index) const {
    auto format = std::make_shared<WorkbookFormat>();
    const sheets::cell_format_t* cell = styles_.get_cell_format(index);
    if (!cell) return format;
    if (const sheets::font_t* font = styles_.get_font(cell->font)) {
      if (!font->name.empty()) format->fontName = text::fromUtf8(font->name);
      if (font->size > 0) format->fontSize = font->size;
      format->isBold = font->bold;
      format->isItalic = font->italic;
      format->isStruckOut = font->strikethrough_style != sheets::strikethrough_style_t::none;
      const bool isDouble = font->underline_style == sheets::underline_t::double_line ||
                            font->underline_style == sheets::underline_t::double_accounting;
      format->underlines = font->underline_style == sheets::underline_t::none ? 0 : isDouble ? 2 : 1;
      format->fontColor = colorOf(font->color);
    }
    const sheets::fill_t* fill = styles_.get_fill(cell->fill);
    if (fill && fill->pattern_type == sheets::fill_pattern_t::solid) {
      format->hasFill = true;
      format->fill = colorOf(fill->fg_color);
    }
    format->numberFormat = numberFormat(cell->number_format);
    format->horizontal = horizontalOf(cell->hor_align);
    format->vertical = verticalOf(cell->ver_align);
    return format;
  }

  std::wstring numberFormat(std::size_t named) const {
    if (numbers_ == NumberFormats::ByPlace) {
      const sheets::number_format_t* format = styles_.get_number_format(named);
      return format ? text::fromUtf8(format->format_string) : L"";
    }
    for (std::size_t i = 0; i < styles_.get_number_format_count(); ++i)
      if (styles_.get_number_format(i)->identifier == named)
        return text::fromUtf8(styles_.get_number_format(i)->format_string);
    return knownFormat(named);
  }

  const sheets::styles& styles_;
  const NumberFormats numbers_;
  std::map<std::size_t, std::shared_ptr<const WorkbookFormat>> made_;
};

// Takes over what the library finds on a sheet. Of formulas only the results count that the file holds.
class SheetReader final : public sheets::iface::import_sheet,
                          public sheets::iface::import_sheet_properties,
                          public sheets::iface::import_formula {
 public:
  SheetReader(std::string_view name, sheets::document& document) : document_(document) {
    sheet_.name = text::fromUtf8(name);
  }

  WorkbookSheet take(Formats& formats) {
    for (const auto& [place, format] : formats_) sheet_.cells[place].format = formats.at(format);
    return std::move(sheet_);
  }

  import_sheet_properties* get_sheet_properties() override { return this; }
  import_formula* get_formula() override { return this; }

  void set_auto(sheets::row_t row, sheets::col_t column, std::string_view text) override {
    const char* end = nullptr;
    const double number = orcus::to_double(text, &end);
    if (!text.empty() && end == text.data() + text.size())
      put(row, column, number);
    else
      put(row, column, text::fromUtf8(text));
  }
  void set_string(sheets::row_t row, sheets::col_t column, sheets::string_id_t id) override {
    const std::string* text = document_.get_model_context().get_string(id);
    if (text) put(row, column, text::fromUtf8(*text));
  }
  void set_value(sheets::row_t row, sheets::col_t column, double value) override { put(row, column, value); }
  void set_bool(sheets::row_t row, sheets::col_t column, bool value) override { put(row, column, value); }
  void set_date_time(sheets::row_t row, sheets::col_t column, int year, int month, int day, int hour,
                     int minute, double second) override {
    const orcus::date_time_t moment(year, month, day, hour, minute, second);
    put(row, column, daysOf(moment));
  }
  void set_format(sheets::row_t row, sheets::col_t column, std::size_t format) override {
    if (isInside(row, column)) {
      formats_[{row, column}] = format;
      checkSize();
    }
  }
  // What whole rows or columns have in common doesn't matter where nothing stands.
  void set_format(sheets::row_t firstRow, sheets::col_t firstColumn, sheets::row_t lastRow,
                  sheets::col_t lastColumn, std::size_t format) override {
    if (!isInside(firstRow, firstColumn) || !isInside(lastRow, lastColumn)) return;
    const std::int64_t size = std::int64_t{lastRow - firstRow + 1} * (lastColumn - firstColumn + 1);
    for (int row = firstRow; size <= kMostInRange && row <= lastRow; ++row)
      for (int column = firstColumn; column <= lastColumn; ++column) set_format(row, column, format);
  }
  void fill_down_cells(sheets::row_t row, sheets::col_t column, sheets::row_t count) override {
    const WorkbookCell source = sheet_.cell(row, column);
    if (source.value.index() == 0) return;
    for (int i = 1; i <= count && isInside(row + i, column); ++i) {
      sheet_.cells[{row + i, column}] = source;
      checkSize();
    }
  }
  sheets::range_size_t get_sheet_size() const override {
    return {WorkbookSheet::kMostRows, WorkbookSheet::kMostColumns};
  }

  void set_column_width(sheets::col_t column, double width, orcus::length_unit_t unit) override {
    if (isInside(0, column)) sheet_.columnWidths[column] = pointsOf(width, unit);
  }
  void set_column_hidden(sheets::col_t column, bool isHidden) override {
    if (isHidden && isInside(0, column)) sheet_.hiddenColumns.insert(column);
  }
  void set_row_height(sheets::row_t row, double height, orcus::length_unit_t unit) override {
    if (isInside(row, 0)) sheet_.rowHeights[row] = pointsOf(height, unit);
  }
  void set_row_hidden(sheets::row_t row, bool isHidden) override {
    if (isHidden && isInside(row, 0)) sheet_.hiddenRows.insert(row);
  }
  void set_merge_cell_range(const sheets::range_t& range) override {
    if (isInside(range.first.row, range.first.column) && isInside(range.last.row, range.last.column))
      sheet_.merged.push_back({range.first.row, range.first.column, range.last.row, range.last.column});
  }

  void set_position(sheets::row_t row, sheets::col_t column) override { formula_ = {row, column}; }
  void set_formula(sheets::formula_grammar_t, std::string_view) override {}
  void set_shared_formula_index(std::size_t) override {}
  void set_result_string(std::string_view value) override {
    put(formula_.first, formula_.second, text::fromUtf8(value));
  }
  void set_result_value(double value) override { put(formula_.first, formula_.second, value); }
  void set_result_bool(bool value) override { put(formula_.first, formula_.second, value); }
  void set_result_empty() override {}
  void commit() override {}

 private:
  static bool isInside(int row, int column) {
    return row >= 0 && row < WorkbookSheet::kMostRows && column >= 0 && column < WorkbookSheet::kMostColumns;
  }
  static double daysOf(const orcus::date_time_t& moment);

  void checkSize() const {
    if (sheet_.cells.size() + formats_.size() > 2 * kMostCells)
      throw std::runtime_error("the file has too many cells");
  }
  template <typename Value>
  void put(int row, int column, const Value& value) {
    if (!isInside(row, column)) return;
    sheet_.cells[{row, column}].value = value;
    checkSize();
  }

  sheets::document& document_;
  WorkbookSheet sheet_;
  std::map<std::pair<int, int>, std::size_t> formats_;
  std::pair<int, int> formula_;
};

double SheetReader::daysOf(const orcus::date_time_t& moment) {
  std::tm parts{};
  parts.tm_year = moment.year - 1900;
  parts.tm_mon = moment.month - 1;
  parts.tm_mday = moment.day;
  constexpr double kSecondsOfDay = 86400, k1970 = 25569, kFirstOfMarch1900 = 61;
  const double day = static_cast<double>(timegm(&parts)) / kSecondsOfDay + k1970;
  const double time = (moment.hour * 3600 + moment.minute * 60 + moment.second) / kSecondsOfDay;
  return day + time - (day < kFirstOfMarch1900 ? 1 : 0);
}

// Styles and texts are kept by the library itself.
class WorkbookReader final : public sheets::iface::import_factory {
 public:
  sheets::iface::import_global_settings* get_global_settings() override { return own_.get_global_settings(); }
  sheets::iface::import_shared_strings* get_shared_strings() override { return own_.get_shared_strings(); }
  sheets::iface::import_styles* get_styles() override { return own_.get_styles(); }
  sheets::iface::import_reference_resolver* get_reference_resolver(
      sheets::formula_ref_context_t context) override {
    return own_.get_reference_resolver(context);
  }
  sheets::iface::import_sheet* append_sheet(sheets::sheet_t index, std::string_view name) override {
    own_.append_sheet(index, name);
    sheets_.push_back(std::make_unique<SheetReader>(name, document_));
    names_.emplace_back(name);
    return sheets_.back().get();
  }
  sheets::iface::import_sheet* get_sheet(std::string_view name) override {
    const auto found = std::find(names_.begin(), names_.end(), name);
    return found == names_.end() ? nullptr : sheets_[static_cast<std::size_t>(found - names_.begin())].get();
  }
  sheets::iface::import_sheet* get_sheet(sheets::sheet_t index) override {
    const auto place = static_cast<std::size_t>(index);
    return place < sheets_.size() ? sheets_[place].get() : nullptr;
  }
  void finalize() override {}

  Workbook take(NumberFormats numbers) {
    Workbook workbook;
    Formats formats(document_.get_styles(), numbers);
    for (const auto& sheet : sheets_) workbook.sheets.push_back(sheet->take(formats));
    return workbook;
  }

 private:
  sheets::document document_{{WorkbookSheet::kMostRows, WorkbookSheet::kMostColumns}};
  sheets::import_factory own_{document_};
  std::vector<std::unique_ptr<SheetReader>> sheets_;
  std::vector<std::string> names_;
};

// The library writes what it dislikes to where the user reads.
class QuietLibrary {
 public:
  QuietLibrary() : before_(std::cerr.rdbuf(nullptr)) {}
  ~QuietLibrary() {
    std::cerr.rdbuf(before_);
    std::cerr.clear();
  }
  QuietLibrary(const QuietLibrary&) = delete;
  QuietLibrary& operator=(const QuietLibrary&) = delete;

 private:
  std::streambuf* const before_;
};

template <typename Filter>
Workbook readAs(std::string_view bytes, NumberFormats numbers = NumberFormats::ByPlace) {
  const QuietLibrary quiet;
  WorkbookReader reader;
  Filter(&reader).read_stream(bytes);
  return reader.take(numbers);
}

}  // namespace

std::optional<Workbook> readWorkbook(std::string_view bytes) {
  if (const auto stream = streamOfCompoundFile(bytes)) return readWorkbook(*stream);
  try {
    const auto kind = orcus::detect(reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
    Workbook workbook;
    if (kind == orcus::format_t::xlsx)
      workbook = readAs<orcus::orcus_xlsx>(bytes, NumberFormats::ByNumber);
    else if (kind == orcus::format_t::ods)
      workbook = readAs<orcus::orcus_ods>(bytes);
    else if (kind == orcus::format_t::xls_xml)
      workbook = readAs<orcus::orcus_xls_xml>(bytes);
    workbook.hasMacros = bytes.find("vbaProject.bin") != bytes.npos;
    return workbook.sheets.empty() ? std::nullopt : std::optional(std::move(workbook));
  } catch (const std::exception&) {
    return std::nullopt;
  }
}
