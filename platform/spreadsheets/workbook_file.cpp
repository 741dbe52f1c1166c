#include "platform/spreadsheets/workbook_file.h"

#include <ctime>
#include <iostream>
#include <ixion/model_context.hpp>
#include <orcus/format_detection.hpp>
#include <orcus/measurement.hpp>
#include <orcus/orcus_ods.hpp>
#include <orcus/orcus_xls_xml.hpp>
#include <orcus/orcus_xlsx.hpp>
#include <orcus/spreadsheet/document.hpp>
#include <orcus/spreadsheet/factory.hpp>
#include <stdexcept>

#include "platform/spreadsheets/compound_file.h"
#include "platform/spreadsheets/file_formats.h"
#include "strings/characters.h"

namespace {

namespace sheets = orcus::spreadsheet;

constexpr std::size_t kMostCells = 1'000'000;
constexpr int kMostInRange = 10'000;

double pointsOf(double length, orcus::length_unit_t unit) {
  constexpr double kTwipsOfPoint = 20;
  return orcus::convert(length, unit, orcus::length_unit_t::twip) / kTwipsOfPoint;
}

// Takes over what the library finds on a sheet. Of formulas only the results count that the file holds.
class SheetReader final : public sheets::iface::import_sheet,
                          public sheets::iface::import_sheet_properties,
                          public sheets::iface::import_formula {
 public:
  SheetReader(std::string_view name, sheets::document& document) : document_(document) {
    sheet_.name = text::fromUtf8(name);
  }

  WorkbookSheet take(FileFormats& formats) {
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
    FileFormats formats(document_.get_styles(), numbers);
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
