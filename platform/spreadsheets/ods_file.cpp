/*
 * Reads one sheet of an ".ods" file as its XML streams by. readOds first fills an OdsStyles from
 * the named styles, then lets OdsReader add the automatic ones and walk through the wanted table.
 * Columns, rows and cells come as repeated runs, whose positions the reader adds up itself. A
 * cell's attributes are kept when it begins, its paragraphs are gathered in between, and it goes
 * to the SheetBuilder when it ends. Its text is the one the file shows, or else is made from its
 * value and number format.
 */
#include "platform/spreadsheets/ods_file.h"

#include <algorithm>
#include <set>
#include <stdexcept>

#include "platform/spreadsheets/day_text.h"
#include "platform/spreadsheets/longest_text.h"
#include "platform/spreadsheets/number_text.h"
#include "platform/spreadsheets/ods_styles.h"
#include "platform/spreadsheets/zip_archive.h"
#include "strings/characters.h"

namespace {

// The paragraphs of a cell, one on each line.
class CellText {
 public:
  void clear() { *this = CellText(); }
  // add clears wasBlank_, so it is set after the line end; otherwise a paragraph could begin with
  // a blank.
  void beginParagraph() {
    if (hasParagraph) add("\n");
    hasParagraph = true;
    wasBlank_ = true;
  }
  // Blanks and line ends that follow each other are one blank, and none at the start.
  void addLetters(std::string_view letters) {
    // The last letter is remembered between calls, so a text that arrives in parts gives the same
    // result: "a " and then " b" make "a b".
    for (const char c : letters) {
      const bool isBlank = c == ' ' || c == '\n' || c == '\t' || c == '\r';
      if (!isBlank || !wasBlank_) add({isBlank ? " " : &c, 1});
      // This must follow add, which always takes what it gets for something other than a blank.
      wasBlank_ = isBlank;
    }
  }
  void add(std::string_view exactly) {
    appendToCell(text_, exactly);
    wasBlank_ = false;
  }
  // Whether there was a paragraph is kept apart, since an empty one is not the same as none.
  const std::string& text() const { return text_; }

  bool hasParagraph = false;

 private:
  std::string text_;
  bool wasBlank_ = true;
};

class OdsReader final : public XmlStream {
 public:
  OdsReader(const WorkbookPart& wanted, OdsStyles& styles)
      : wanted_(wanted), builder_(wanted), styles_(styles) {}

  WorkbookSheet takeSheet() {
    // The sheet is moved out, so it can be taken only once.
    if (!isFound_) throw MissingSheet();
    return std::move(builder_.sheet);
  }

 private:
  struct Repeated {
    int first = 0, count = 0;
    // A run of 3 cells that begins at 0 is followed by one that begins at 3.
    int next() const { return first + count; }
  };

  void begin(std::string_view name, const XmlAttributes& attributes) override {
    // Notes, drawings, readings and old versions have texts and cells of their own.
    static const std::set<std::string_view> kBesides = {
        "annotation", "shapes", "frame", "custom-shape", "ruby-text", "tracked-changes", "dde-links"};
    // Within such an element everything that begins adds 1 and everything that ends takes 1 away,
    // so reading goes on where the outermost one closes. This has to come before the other checks,
    // here and in end.
    if (besides_ > 0 || kBesides.contains(name)) {
      ++besides_;
    } else if (name == "automatic-styles") {
      isInStyles_ = true;
    } else if (isInStyles_) {
      styles_.begin(name, attributes);
    } else if (name == "table") {
      const std::wstring own = text::fromUtf8(attributes.text("name"));
      // The first sheet that fits is taken; later tables are passed over.
      if (isFound_ || !wanted_.isSheet(own)) return;
      isFound_ = isInTable_ = true;
      builder_.sheet.name = own;
    } else if (isInTable_) {
      beginInTable(name, attributes);
    }
  }

  void beginInTable(std::string_view name, const XmlAttributes& attributes) {
    const auto move = [&](Repeated& lines, std::string_view repeated) {
      // The new run begins where the last one ended and counts 1 when no repetition is given.
      lines = {lines.next(), attributes.integer(repeated, attributes.has(repeated) ? -1 : 1)};
    };
    const bool isHidden =
        attributes.text("visibility") == "collapse" || attributes.text("visibility") == "filter";
    if (name == "table-column") {
      move(columns_, "number-columns-repeated");
      if (isHidden) builder_.hideColumns(columns_.first, columns_.count);
      builder_.setColumnWidth(columns_.first, columns_.count, styles_.size(attributes.text("style-name")));
    } else if (name == "table-row") {
      move(rows_, "number-rows-repeated");
      if (builder_.isBehind(rows_.first)) return stop();
      if (isHidden) builder_.hideRows(rows_.first, rows_.count);
      builder_.setRowHeight(rows_.first, rows_.count, styles_.size(attributes.text("style-name")));
      // Columns are counted anew in each row.
      cells_ = {};
    } else if (name == "table-cell" || name == "covered-table-cell") {
      // Covered cells move the position too, or those to the right of a merged area would slip to
      // the left.
      move(cells_, "number-columns-repeated");
      beginCell(attributes);
    } else if (name == "p") {
      text_.beginParagraph();
    } else if (name == "s") {
      // One element can stand for many blanks; the limit of 1000 keeps a huge count from filling
      // the memory.
      text_.add(std::string(static_cast<std::size_t>(std::clamp(attributes.integer("c", 1), 0, 1000)), ' '));
    } else if (name == "tab" || name == "line-break") {
      text_.add(name == "tab" ? "\t" : "\n");
    }
  }

  void beginCell(const XmlAttributes& attributes) {
    text_.clear();
    style_ = attributes.text("style-name");
    type_ = attributes.text("value-type");
    // The value must not remain from the cell before, as a cell may have none of these attributes.
    value_.clear();
    for (const std::string_view name : {"value", "date-value", "time-value", "boolean-value", "string-value"})
      if (attributes.has(name)) value_ = attributes.text(name);
    isFormula_ = attributes.has("formula");
    const int down = attributes.integer("number-rows-spanned", 1),
              along = attributes.integer("number-columns-spanned", 1);
    // The last row and column belong to the area: 3 rows down from row 2 end at row 4. The spans
    // are clamped so that a huge one can't overflow the sum.
    if (down > 1 || along > 1)
      builder_.merge({rows_.first, cells_.first,
                      rows_.first + std::clamp(down, 1, WorkbookSheet::kMostRows) - 1,
                      cells_.first + std::clamp(along, 1, WorkbookSheet::kMostColumns) - 1});
  }

  void addText(std::string_view text) override {
    // Text counts once a paragraph of a cell has begun, which leaves out the blanks between the
    // elements of a table.
    if (besides_ > 0) return;
    if (isInStyles_)
      styles_.addText(text);
    else if (text_.hasParagraph)
      text_.addLetters(text);
  }

  void end(std::string_view name) override {
    if (besides_ > 0) {
      --besides_;
    } else if (name == "automatic-styles") {
      isInStyles_ = false;
    } else if (isInStyles_) {
      styles_.end(name);
    } else if (isInTable_ && name == "table") {
      stop();
    } else if (isInTable_ && name == "table-cell") {
      putCell();
      text_.clear();
    } else if (name == "covered-table-cell") {
      // A covered cell isn't put into the sheet, so its text is dropped.
      text_.clear();
    }
  }

  void putCell() {
    // A formula without a type and a paragraph has no result that could be shown.
    if (isFormula_ && type_.empty() && !text_.hasParagraph)
      return builder_.putFormula(rows_.first, cells_.first);
    // Dates, times and booleans count as numbers for the alignment, but get no shownNumber below.
    const bool isNumber = !type_.empty() && type_ != "string";
    WorkbookCell cell{{}, styles_.cell(style_, isNumber)};
    const std::wstring shown = shownText();
    if (!shown.empty()) cell.value = shown;
    if (type_ == "float" || type_ == "currency" || type_ == "percentage")
      cell.shownNumber = std::atof(value_.c_str());
    builder_.put(rows_.first, cells_.first, cell, rows_.count, cells_.count);
  }

  // Prefers the paragraphs of the file, which hold what its program showed. A text without any
  // falls back on its value attribute; other types are formatted anew when the paragraphs are
  // empty or hold the raw value.
  std::wstring shownText() const {
    std::wstring shown = text::fromUtf8(text_.text());
    if (type_.empty() || type_ == "string") return text_.hasParagraph ? shown : text::fromUtf8(value_);
    if (shown.empty() || isWrittenAsItIs()) return shownValue();
    // Some programs write a typographic minus, which nobody could add up.
    std::replace(shown.begin(), shown.end(), L'\x2212', L'-');
    return shown;
  }

  // Some programs leave it to others to show a date or a time. What each reader sees in his own way has been
  // seen.
  bool isWrittenAsItIs() const {
    // A raw duration begins with PT, as in PT12H30M00S.
    if (type_ == "time") return text_.text().starts_with("PT");
    return type_ == "date" && daysOfIso(text_.text()) && !styles_.format(style_).empty() &&
           !styles_.isRegional(style_);
  }

  std::wstring shownValue() const {
    if (type_ == "boolean") return value_ == "true" ? L"TRUE" : L"FALSE";
    const std::wstring format = styles_.format(style_);
    if (type_ != "date" && type_ != "time")
      return numberText(std::atof(value_.c_str()),
                        format.empty() && type_ == "percentage" ? L"0.00%" : format);
    const auto days = daysOfIso(value_);
    // A date without a format, or a value that can't be read as days, is shown as the file writes
    // it.
    if (!days || (format.empty() && type_ == "date")) return text::fromUtf8(value_);
    // Without a format, 0.5 becomes 12:00:00 and 1.5 becomes 36:00:00, as hh would lose the whole
    // day.
    return numberText(*days, !format.empty() ? format : *days < 1 ? L"hh:mm:ss" : L"[h]:mm:ss");
  }

  const WorkbookPart& wanted_;
  SheetBuilder builder_;
  OdsStyles& styles_;

  bool isFound_ = false, isInTable_ = false, isInStyles_ = false;
  int besides_ = 0;  // elements that don't count, one in the other
  Repeated columns_, rows_, cells_;
  // These belong to the cell being read: beginCell sets them and putCell uses them after the text
  // has come.
  std::string style_, type_, value_;
  bool isFormula_ = false;
  CellText text_;
};

// The styles that have names, in a file of their own.
class NamedStyles final : public XmlStream {
 public:
  explicit NamedStyles(OdsStyles& styles) : styles_(styles) {}

 private:
  void begin(std::string_view name, const XmlAttributes& attributes) override {
    styles_.begin(name, attributes);
  }
  void end(std::string_view name) override { styles_.end(name); }
  void addText(std::string_view text) override { styles_.addText(text); }

  OdsStyles& styles_;
};

}  // namespace

Workbook readOds(const ZipArchive& file, const WorkbookPart& wanted) {
  OdsStyles styles;
  NamedStyles named(styles);
  // This has to come before the content, whose automatic styles copy their parents from here as
  // they are read. A file without named styles is read all the same.
  if (file.has("styles.xml")) file.read("styles.xml", named);
  OdsReader reader(wanted, styles);
  file.read("content.xml", reader);
  return {{reader.takeSheet()}, false};
}
