/*
 * Turns the XML events of a sheet into cells of a SheetBuilder, and afterwards fills in the texts
 * that cells only refer to by number. XlsxSheet gathers a cell's type, style and characters after
 * its begin and hands the cell over at its end. For a reference it puts an empty text and notes
 * the place in sharedTexts. XlsxTexts then walks the common list once with that map, so the sheet
 * has to be read first.
 */
#include "platform/spreadsheets/xlsx_sheet.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <stdexcept>
#include <tuple>

#include "platform/spreadsheets/built_in_formats.h"
#include "platform/spreadsheets/cell_names.h"
#include "platform/spreadsheets/day_text.h"
#include "platform/spreadsheets/longest_text.h"
#include "platform/spreadsheets/number_text.h"
#include "strings/characters.h"

namespace {

// "_x000D_" stands for a character that such a file can't hold.
std::wstring shownText(std::string_view stored) {
  // A code counts only with exactly four hex digits between "_x" and "_". What it yields isn't
  // looked at again, so "_x005F_x000D_" gives the literal text "_x000D_".
  const std::wstring text = text::fromUtf8(stored);
  std::wstring shown;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const bool isCode = text.compare(i, 2, L"_x") == 0 && i + 6 < text.size() && text[i + 6] == L'_' &&
                        text.find_first_not_of(L"0123456789abcdefABCDEF", i + 2) == i + 6;
    if (!isCode) {
      shown += text[i];
      continue;
    }
    const auto letter = static_cast<wchar_t>(std::stoul(text.substr(i + 2, 4), nullptr, 16));
    if (letter != L'\r') shown += letter;
    // With the loop's own step this passes the seven characters of the code.
    i += 6;
  }
  return shown;
}

}  // namespace

void XlsxSheet::begin(std::string_view name, const XmlAttributes& attributes) {
  if (name == "row") {
    beginRow(attributes);
  } else if (name == "c") {
    beginCell(attributes);
  } else if (name == "col") {
    addColumns(attributes);
  } else if (name == "mergeCell") {
    if (const auto range = rangeNamed(text::fromUtf8(attributes.text("ref")))) builder.merge(*range);
  } else if (isInCell_) {
    if (name == "f") isFormula_ = true;
    if (name == "rPh") isReading_ = true;
    isCollecting_ = !isReading_ && (name == "v" || name == "t");
  }
}

void XlsxSheet::beginRow(const XmlAttributes& attributes) {
  // The file counts from 1 and may leave "r" out: then row_ + 2 - 1 is the row after the last one.
  row_ = attributes.integer("r", row_ + 2) - 1;
  column_ = -1;
  if (attributes.isOn("hidden")) builder.hideRows(row_, 1);
  if (attributes.has("ht")) builder.setRowHeight(row_, 1, attributes.number("ht", 0));
}

void XlsxSheet::beginCell(const XmlAttributes& attributes) {
  const std::string_view name = attributes.text("r");
  // Only a cell without a name keeps this next place; a name sets both row and column.
  ++column_;
  if (!name.empty()) {
    const auto place = cellNamed(text::fromUtf8(name));
    if (!place) throw std::runtime_error("the file names cells that no sheet has");
    std::tie(row_, column_) = *place;
  }
  type_ = attributes.text("t");
  style_ = attributes.integer("s", 0);
  text_.clear();
  isInCell_ = true;
  isFormula_ = false;
}

void XlsxSheet::addColumns(const XmlAttributes& attributes) {
  const int first = attributes.integer("min", 1) - 1;
  // "max" is included: min 2 and max 4 give first 1 and count 3.
  const int count = std::min(attributes.integer("max", first + 1), WorkbookSheet::kMostColumns) - first;
  if (attributes.isOn("hidden")) builder.hideColumns(first, count);
  constexpr double kPointsOfDigit = 5.25;
  if (attributes.has("width"))
    builder.setColumnWidth(first, count, attributes.number("width", 0) * kPointsOfDigit);
}

void XlsxSheet::addText(std::string_view text) {
  if (isCollecting_ && builder.isWanted(row_, column_)) appendToCell(text_, text);
}

void XlsxSheet::end(std::string_view name) {
  if (name == "rPh") isReading_ = false;
  if (name == "v" || name == "t") isCollecting_ = false;
  if (name != "c") return;
  isInCell_ = false;
  putCell();
}

void XlsxSheet::putCell() {
  if (!builder.isWanted(row_, column_)) return;
  WorkbookCell cell{{}, styles_.at(style_)};
  const bool isNumber = type_.empty() || type_ == "n";
  double number = 0;
  const bool isRead = std::from_chars(text_.data(), text_.data() + text_.size(), number).ec == std::errc();
  if (type_ == "s") {
    if (!isRead) return;
    cell.value = L"";
    sharedTexts[static_cast<int>(std::clamp(number, -1.0, 1e9))].emplace_back(row_, column_);
  } else if (type_ == "b") {
    if (!text_.empty()) cell.value = text_ == "1" || text_ == "true";
  } else if (type_ == "d") {
    // A date in a cell without a date format becomes text, in built-in format 14 for whole days
    // and 22 otherwise. What daysOfIso can't read stays as it was written.
    const auto days = daysOfIso(text_);
    if (days && isDateFormat(cell.look().numberFormat))
      cell.value = *days;
    else
      cell.value = days ? numberText(*days, builtInFormat(std::trunc(*days) == *days ? 14 : 22))
                        : text::fromUtf8(text_);
  } else if (!isNumber) {
    cell.value = shownText(text_);
  } else if (isRead) {
    cell.value = settings_.countsFrom1904 ? countedFrom1904(number, cell.look().numberFormat) : number;
  } else if (isFormula_) {
    return builder.putFormula(row_, column_);
  }
  if (isFormula_) {
    // When the file leaves calculating to whoever opens it, a formula's stored 0 isn't taken for a
    // real result, but a 5 or a text is.
    const bool isReal = !isNumber || number != 0 || !settings_.isCalculatedLater;
    return builder.putResult(row_, column_, cell, isReal);
  }
  builder.put(row_, column_, cell);
}

void XlsxTexts::begin(std::string_view name, const XmlAttributes&) {
  if (name == "si") {
    ++index_;
    text_.clear();
    // All wanted texts were filled in before this entry, so the rest of the list needn't be read.
    if (next_ == last_) stop();
  }
  if (name == "rPh") isReading_ = true;
  isCollecting_ = name == "t" && !isReading_ && next_ != last_ && next_->first == index_;
}

void XlsxTexts::addText(std::string_view text) {
  if (isCollecting_) appendToCell(text_, text);
}

void XlsxTexts::end(std::string_view name) {
  if (name == "rPh") isReading_ = false;
  isCollecting_ = false;
  // The map is sorted as the list is numbered, so only its next key must be compared: with keys 2
  // and 5, entries 0 and 1 pass without effect.
  if (name != "si" || next_ == last_ || next_->first != index_) return;
  const std::wstring text = shownText(text_);
  for (const auto& [row, column] : next_->second) builder_.setText(row, column, text);
  ++next_;
}
