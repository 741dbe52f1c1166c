/*
 * Reads one sheet from a spreadsheet that is a single XML text. XmlSheetReader gathers the styles
 * by their IDs, waits for the wanted worksheet and hands a cell to the SheetBuilder when its
 * element ends. A cell looks its style up as it begins, so the styles have to stand before the
 * sheets. Reading stops at the end of the sheet, or earlier at a row that the builder calls
 * behind, and takeSheet then gives up the result.
 */
#include "platform/spreadsheets/xml_sheet_file.h"

#include <charconv>
#include <stdexcept>

#include "platform/spreadsheets/built_in_formats.h"
#include "platform/spreadsheets/day_text.h"
#include "platform/spreadsheets/indexed_colors.h"
#include "platform/spreadsheets/xml_stream.h"
#include "strings/characters.h"

namespace {

// Formats that have names here.
std::wstring codeOf(std::string_view format) {
  // In the last three codes the sections are for positive, negative and zero values, so -1 shows
  // as "Yes" and 0 as "No". A format that isn't in the table is taken as a code itself.
  static const std::map<std::string_view, std::wstring> names = {
      {"General Date", builtInFormat(22)},   {"Long Date", L"[$-F800]"},
      {"Medium Date", builtInFormat(15)},    {"Long Time", builtInFormat(19)},
      {"Medium Time", builtInFormat(18)},    {"Short Time", builtInFormat(20)},
      {"Currency", builtInFormat(8)},        {"Euro Currency", L"[$€-2]#,##0.00"},
      {"Yes/No", L"\"Yes\";\"Yes\";\"No\""}, {"True/False", L"\"True\";\"True\";\"False\""},
      {"On/Off", L"\"On\";\"On\";\"Off\""}};
  const auto found = names.find(format);
  return found == names.end() ? text::fromUtf8(format) : found->second;
}

int alignmentOf(std::string_view word) {
  static const std::map<std::string_view, int> words = {{"Top", kTop},
                                                        {"Bottom", kBottom},
                                                        {"Center", kCenter},
                                                        {"Left", kLeft},
                                                        {"Right", kRight},
                                                        {"Justify", kJustified},
                                                        {"Distributed", kDistributed},
                                                        {"CenterAcrossSelection", kAcrossSelection}};
  const auto found = words.find(word);
  return found == words.end() ? kGeneralAlignment : found->second;
}

class XmlSheetReader final : public XmlStream {
 public:
  explicit XmlSheetReader(const WorkbookPart& wanted) : wanted_(wanted), builder_(wanted) {}

  WorkbookSheet takeSheet() {
    if (!isFound_) throw MissingSheet();
    return std::move(builder_.sheet);
  }

 private:
  using Style = std::shared_ptr<WorkbookFormat>;

  void begin(std::string_view name, const XmlAttributes& attributes) override {
    // style_ is set from the begin of a Style to its end, which sends the elements in between to
    // beginLook.
    if (name == "Style")
      beginStyle(attributes);
    else if (style_)
      beginLook(name, attributes);
    else if (name == "Worksheet")
      beginSheet(text::fromUtf8(attributes.text("Name")));
    else if (isInSheet_)
      beginInSheet(name, attributes);
  }

  void beginStyle(const XmlAttributes& attributes) {
    constexpr std::size_t kMost = 65'536;
    if (styles_.size() >= kMost) throw std::runtime_error("the file has too many formats");
    // A Default style that comes first finds no parent and starts from a plain format. The parent
    // is copied, so it has to come earlier, and a later change to it has no effect here.
    const Style parent = styleNamed(attributes.has("Parent") ? attributes.text("Parent") : "Default");
    style_ = parent ? std::make_shared<WorkbookFormat>(*parent) : std::make_shared<WorkbookFormat>();
    styles_[std::string(attributes.text("ID"))] = style_;
  }

  void beginLook(std::string_view name, const XmlAttributes& attributes) {
    if (name == "Alignment") {
      style_->horizontal = alignmentOf(attributes.text("Horizontal"));
      style_->vertical = attributes.has("Vertical") ? alignmentOf(attributes.text("Vertical")) : int{kBottom};
      style_->rotation = attributes.integer("Rotate", 0);
    } else if (name == "Font") {
      if (attributes.has("FontName")) style_->fontName = text::fromUtf8(attributes.text("FontName"));
      // Name and size stay those of the parent when they are missing, while color, bold, italic,
      // strike and underline are set anew.
      style_->fontSize = attributes.number("Size", style_->fontSize);
      style_->fontColor = writtenColor(attributes.text("Color"), 0);
      style_->isBold = attributes.isOn("Bold");
      style_->isItalic = attributes.isOn("Italic");
      style_->isStruckOut = attributes.isOn("StrikeThrough");
      const std::string_view line = attributes.text("Underline");
      style_->underlines = line.empty() || line == "None" ? 0 : line.starts_with("Double") ? 2 : 1;
    } else if (name == "Interior") {
      style_->hasFill = attributes.has("Color");
      if (style_->hasFill) style_->fill = writtenColor(attributes.text("Color"), 0);
    } else if (name == "NumberFormat") {
      style_->numberFormat = codeOf(attributes.text("Format"));
    }
  }

  void beginSheet(const std::wstring& name) {
    if (isFound_ || !wanted_.isSheet(name)) return;
    isFound_ = isInSheet_ = true;
    builder_.sheet.name = name;
  }

  void beginInSheet(std::string_view name, const XmlAttributes& attributes) {
    if (name == "Column") {
      // Index counts from 1; without it, column_ + 2 - 1 is the next column. Span counts the
      // further columns: Index 3 and Span 2 cover columns 2 to 4 here, and column_ ends at 4,
      // ready for the next.
      column_ = attributes.integer("Index", column_ + 2) - 1;
      const int count = attributes.integer("Span", 0) + 1;
      if (attributes.isOn("Hidden")) builder_.hideColumns(column_, count);
      builder_.setColumnWidth(column_, count, attributes.number("Width", 0));
      column_ += count - 1;
    } else if (name == "Row") {
      row_ = attributes.integer("Index", row_ + 2) - 1;
      // Columns and cells share column_, so a row has to start it over.
      column_ = -1;
      // isFound_ is set by now, so takeSheet still gives the sheet after this early end.
      if (builder_.isBehind(row_)) return stop();
      rowStyle_ = attributes.text("StyleID");
      const int count = attributes.integer("Span", 0) + 1;
      if (attributes.isOn("Hidden")) builder_.hideRows(row_, count);
      builder_.setRowHeight(row_, count, attributes.number("Height", 0));
      // Added only at the row's end, as the cells belong to the first row of the span: Index 5 and
      // Span 2 put them in row 4, and the next row is 7.
      rowSpan_ = count - 1;
    } else if (name == "Cell") {
      beginCell(attributes);
    } else if (name == "Comment") {
      // A comment has a Data element of its own, which must not replace the type and text of the
      // cell.
      isInComment_ = true;
    } else if (name == "Data" && !isInComment_) {
      type_ = attributes.text("Type");
      isCollecting_ = true;
    }
  }

  void beginCell(const XmlAttributes& attributes) {
    column_ = attributes.integer("Index", column_ + 2) - 1;
    // Negative spans become 0, and huge ones the size of a sheet.
    const int along = std::clamp(attributes.integer("MergeAcross", 0), 0, WorkbookSheet::kMostColumns),
              down = std::clamp(attributes.integer("MergeDown", 0), 0, WorkbookSheet::kMostRows);
    if (along > 0 || down > 0) builder_.merge({row_, column_, row_ + down, column_ + along});
    // Added only at the cell's end, since putCell still needs the first column: a cell at 0 with
    // MergeAcross 2 is followed by column 3.
    merged_ = along;
    // The cell's own style goes before the row's, and Default steps in when the chosen name is
    // unknown.
    const Style style = styleNamed(attributes.has("StyleID") ? attributes.text("StyleID") : rowStyle_);
    cell_ = {{}, style ? style : styleNamed("Default")};
    type_.clear();
    text_.clear();
  }

  void addText(std::string_view text) override {
    constexpr std::size_t kLongest = 1 << 17;
    // text_ is emptied as a cell begins, so the limit is for the text of one cell, in bytes.
    if (text_.size() + text.size() > kLongest) throw std::runtime_error("the file is damaged");
    if (isCollecting_) text_ += text;
  }

  void end(std::string_view name) override {
    if (name == "Style") style_ = nullptr;
    if (!isInSheet_) return;
    if (name == "Worksheet") stop();
    if (name == "Comment") isInComment_ = false;
    if (name == "Data") isCollecting_ = false;
    if (name == "Row") row_ += rowSpan_;
    if (name != "Cell") return;
    // Done here and not at the end of Data, so that a cell without Data still brings its style.
    putCell();
    column_ += merged_;
  }

  void putCell() {
    double number = 0;
    const bool isRead = std::from_chars(text_.data(), text_.data() + text_.size(), number).ec == std::errc();
    const auto days = type_ == "DateTime" ? daysOfIso(text_) : std::nullopt;
    // A Number or DateTime that can't be read falls through to the last case and keeps its text.
    // Without Data, type_ is empty and the cell gets no value.
    if (type_ == "Number" && isRead)
      cell_.value = number;
    else if (type_ == "Boolean")
      cell_.value = text_ == "1";
    else if (days)
      cell_.value = *days;
    else if (!type_.empty())
      cell_.value = text::fromUtf8(text_);
    builder_.put(row_, column_, cell_);
  }

  Style styleNamed(std::string_view id) const {
    const auto found = styles_.find(id);
    return found == styles_.end() ? nullptr : found->second;
  }

  const WorkbookPart& wanted_;
  SheetBuilder builder_;
  std::map<std::string, Style, std::less<>> styles_;
  Style style_;  // that is being read

  bool isFound_ = false, isInSheet_ = false, isCollecting_ = false, isInComment_ = false;
  int row_ = -1, column_ = -1, rowSpan_ = 0, merged_ = 0;
  std::string rowStyle_, type_, text_;
  WorkbookCell cell_;
};

}  // namespace

Workbook readXmlSheet(std::string_view text, const WorkbookPart& wanted) {
  XmlSheetReader reader(wanted);
  reader.take(text);
  // Reports a text that ends too early. After a stop it does nothing, so what follows the sheet
  // isn't checked.
  reader.finish();
  return {{reader.takeSheet()}, false};
}
