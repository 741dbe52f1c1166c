/*
 * Collects the styles of an ".ods" file and answers questions about them by name. begin, end and
 * addText take the elements in the order of the file: style_ and format_ point to the entry that
 * is open and decide where a nested element goes. A style starts as a copy of its parent and
 * changes what it mentions, while a number format is rewritten piece by piece into a code that
 * sectionsOf can read. A style refers to its format by name, which is looked up when format or
 * isRegional is asked, so the two may come in either order.
 */
#include "platform/spreadsheets/ods_styles.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "platform/spreadsheets/indexed_colors.h"
#include "platform/spreadsheets/regional_formats.h"
#include "strings/characters.h"

namespace {

int horizontalNamed(std::string_view word) {
  if (word == "center") return kCenter;
  if (word == "end" || word == "right") return kRight;
  if (word == "start" || word == "left") return kLeft;
  return word == "justify" ? kJustified : kGeneralAlignment;
}

// A length such as "0.83in", in points; 0 for anything else.
double pointsOf(std::string_view length) {
  // "0.5in" gives 36. The unit must match to the last letter, so a percentage or a bare number
  // gives 0.
  double number = 0;
  const auto [end, error] = std::from_chars(length.data(), length.data() + length.size(), number);
  if (error != std::errc()) return 0;
  constexpr struct {
    std::string_view unit;
    double points;
  } kUnits[] = {{"in", 72}, {"cm", 72 / 2.54}, {"mm", 72 / 25.4}, {"pt", 1}, {"pc", 12}, {"px", 0.75}};
  const std::string_view unit(end, static_cast<std::size_t>(length.data() + length.size() - end));
  for (const auto& known : kUnits)
    if (unit == known.unit) return number * known.points;
  return 0;
}

bool isFormat(std::string_view name) {
  constexpr std::string_view kFormats[] = {"date-style",     "time-style",       "number-style",
                                           "currency-style", "percentage-style", "boolean-style",
                                           "text-style"};
  return std::find(std::begin(kFormats), std::end(kFormats), name) != std::end(kFormats);
}

}  // namespace

void OdsStyles::begin(std::string_view name, const XmlAttributes& attributes) {
  constexpr std::size_t kMost = 65'536;
  // Both maps count together, so that a file can't fill the memory with endless styles.
  if (styles_.size() + formats_.size() > kMost) throw std::runtime_error("the file has too many formats");
  const std::string own(attributes.text("name"));
  if (name == "style") {
    // The parent must have been read already; an unknown one counts as none. Look, size and number
    // format are all inherited.
    const auto parent = styles_.find(attributes.text("parent-style-name"));
    Style style = parent == styles_.end() ? Style() : parent->second;
    if (attributes.has("data-style-name")) style.dataStyle = attributes.text("data-style-name");
    // The pointer stays valid while other styles are added, as a std::map doesn't move its
    // entries.
    style_ = &(styles_[own] = std::move(style));
  } else if (isFormat(name)) {
    format_ = &(formats_[own] = Format());
    format_->isElapsed = attributes.text("truncate-on-overflow") == "false";
    format_->isRegional = name == "date-style" && attributes.text("format-source") == "language";
  } else if (format_) {
    // An open format goes before an open style, so the text properties within a format don't
    // change the look of a cell.
    beginFormatPart(name, attributes);
  } else if (style_) {
    beginLook(name, attributes);
  }
}

void OdsStyles::end(std::string_view name) {
  // Whatever ends, the letters after it are mere blanks between elements until another text or
  // currency symbol begins.
  isText_ = false;
  if (name == "style") style_ = nullptr;
  if (isFormat(name)) format_ = nullptr;
}

// Puts a backslash before each letter but the percent sign, so that FormatReader takes it for a
// Literal: "d;" becomes "\d\;".
void OdsStyles::addText(std::string_view text) {
  if (format_ && isText_)
    for (const wchar_t c : text::fromUtf8(text))
      // A percent sign counts, and a text that began another section would end this one.
      (c == L'%' ? format_->code : format_->code += L'\\') += c;
}

void OdsStyles::beginFormatPart(std::string_view name, const XmlAttributes& attributes) {
  isText_ = name == "text" || name == "currency-symbol";
  std::wstring& code = format_->code;
  const auto zeros = [&](std::string_view attribute, int otherwise) {
    // At most 20 zeros, however many the file asks for.
    return std::wstring(static_cast<std::size_t>(std::clamp(attributes.integer(attribute, otherwise), 0, 20)),
                        L'0');
  };
  if (name == "number" || name == "scientific-number") {
    const std::wstring whole = zeros("min-integer-digits", 0), decimals = zeros("decimal-places", 0);
    // A plain number that doesn't say its decimals shows as many as it has, so its other
    // attributes are left out.
    if (!attributes.has("decimal-places") && name == "number") {
      code += L"General";
      return;
    }
    // With one whole digit, two decimals and grouping this gives "#,##0.00"; without whole digits
    // and grouping it gives "#.00".
    code += attributes.isOn("grouping") ? L"#,##" + (whole.empty() ? L"#" : whole)
            : whole.empty()             ? L"#"
                                        : whole;
    if (!decimals.empty()) code += L"." + decimals;
    if (name == "scientific-number") code += L"E+" + zeros("min-exponent-digits", 2);
  } else if (name == "fraction") {
    // Without an attribute for whole digits the fraction holds the entire number: 1.5 is then 3/2
    // and not 1 1/2.
    code += attributes.integer("min-integer-digits", -1) < 0 ? L"?/?" : L"# ?/?";
  } else if (name == "text-content") {
    code += L"@";
  } else if (name == "map") {
    const std::wstring condition = text::fromUtf8(attributes.text("condition"));
    constexpr std::wstring_view kValue = L"value()";
    // "value()>=0" is kept as ">=0", the form that FormatReader expects in brackets. Other kinds
    // of conditions are passed over.
    if (condition.starts_with(kValue))
      format_->instead.emplace_back(condition.substr(kValue.size()), attributes.text("apply-style-name"));
  } else {
    beginDatePart(name, attributes);
  }
}

// Adds the letters for one part of a date or time, in the short or the long form. Names that are
// none of these add nothing; what stands between the parts comes through addText.
void OdsStyles::beginDatePart(std::string_view name, const XmlAttributes& attributes) {
  const bool isLong = attributes.text("style") == "long";
  const auto add = [&](const wchar_t* usual, const wchar_t* longer) {
    format_->code += isLong ? longer : usual;
  };
  if (name == "year") add(L"yy", L"yyyy");
  if (name == "month" && attributes.isOn("textual"))
    add(L"mmm", L"mmmm");
  else if (name == "month")
    add(L"m", L"mm");
  if (name == "day") add(L"d", L"dd");
  if (name == "day-of-week") add(L"ddd", L"dddd");
  // The brackets make FormatReader take the hours for elapsed ones, which go on beyond 24.
  if (name == "hours" && format_->isElapsed)
    add(L"[h]", L"[hh]");
  else if (name == "hours")
    add(L"h", L"hh");
  if (name == "minutes") add(L"m", L"mm");
  if (name == "seconds") {
    add(L"s", L"ss");
    const int places = attributes.integer("decimal-places", 0);
    // Fractions of a second end at three places.
    if (places > 0) format_->code += L"." + std::wstring(static_cast<std::size_t>(std::min(places, 3)), L'0');
  }
  if (name == "am-pm") format_->code += L"AM/PM";
}

// Changes what the attributes mention and leaves the rest as the parent had it, which is why most
// fallbacks are the present values. The size of a column or row is the exception: without a length
// it becomes 0.
void OdsStyles::beginLook(std::string_view name, const XmlAttributes& attributes) {
  WorkbookFormat& look = style_->look;
  if (name == "table-column-properties") {
    style_->size = pointsOf(attributes.text("column-width"));
  } else if (name == "table-row-properties") {
    style_->size = pointsOf(attributes.text("row-height"));
  } else if (name == "table-cell-properties") {
    if (attributes.has("background-color")) {
      look.hasFill = attributes.text("background-color") != "transparent";
      look.fill = writtenColor(attributes.text("background-color"), look.fill);
    }
    const std::string_view vertical = attributes.text("vertical-align");
    if (!vertical.empty())
      look.vertical = vertical == "top" ? kTop : vertical == "middle" ? kCenter : kBottom;
    look.rotation = attributes.integer("rotation-angle", look.rotation);
    // Angles above 90 become negative ones: 270 turns into -90.
    if (look.rotation > 90) look.rotation -= 360;
  } else if (name == "paragraph-properties") {
    if (attributes.has("text-align")) look.horizontal = horizontalNamed(attributes.text("text-align"));
  } else if (name == "text-properties") {
    const auto isOn = [&](std::string_view attribute, std::string_view off, bool otherwise) {
      const std::string_view value = attributes.text(attribute);
      // Any value but the one for off turns it on, so a weight of 700 is bold as well.
      return value.empty() ? otherwise : value != off;
    };
    look.isBold = isOn("font-weight", "normal", look.isBold);
    look.isItalic = isOn("font-style", "normal", look.isItalic);
    look.isStruckOut = isOn("text-line-through-style", "none", look.isStruckOut);
    if (attributes.has("text-underline-style"))
      look.underlines = attributes.text("text-underline-style") == "none"    ? 0
                        : attributes.text("text-underline-type") == "double" ? 2
                                                                             : 1;
    const std::string_view font = attributes.text("font-name");
    if (!font.empty()) look.fontName = text::fromUtf8(font);
    // A size in percent gives 0 points and leaves the inherited size.
    if (const double size = pointsOf(attributes.text("font-size")); size > 0) look.fontSize = size;
    look.fontColor = writtenColor(attributes.text("color"), look.fontColor);
  }
}

std::shared_ptr<const WorkbookFormat> OdsStyles::cell(std::string_view name, bool isNumber) {
  // Cells with the same style share one object. It is made once, so a style has to be read
  // completely before the first cell asks for it. Numbers have an entry of their own because their
  // alignment can differ.
  auto& made = made_[{std::string(name), isNumber}];
  if (made) return made;
  // A cell that names no style gets the one called Default; an unknown name gets a plain look.
  const auto found = styles_.find(name.empty() ? "Default" : name);
  auto look =
      std::make_shared<WorkbookFormat>(found == styles_.end() ? WorkbookFormat() : found->second.look);
  if (isNumber && look->horizontal == kGeneralAlignment) look->horizontal = kRight;
  return made = look;
}

double OdsStyles::size(std::string_view name) const {
  const auto found = styles_.find(name);
  return found == styles_.end() ? 0 : found->second.size;
}

const OdsStyles::Format* OdsStyles::findFormat(std::string_view name) const {
  const auto style = styles_.find(name);
  // A missing style and a missing format end in the same way, with a null pointer.
  const auto format = style == styles_.end() ? formats_.end() : formats_.find(style->second.dataStyle);
  return format == formats_.end() ? nullptr : &format->second;
}

bool OdsStyles::isRegional(std::string_view name) const {
  const Format* format = findFormat(name);
  return format && format->isRegional;
}

std::wstring OdsStyles::format(std::string_view name) const {
  const Format* format = findFormat(name);
  if (!format) return {};
  if (format->isRegional) return regionalFormat(text::DateForm::Short);
  // The usual ones for numbers above 0 and below it have the sign in their texts.
  const bool isBySign = format->instead.size() == 1 && format->instead[0].first == L">=0";
  std::wstring code;
  for (const auto& [condition, other] : format->instead)
    if (const auto found = formats_.find(other); found != formats_.end())
      code += (isBySign ? L"" : L"[" + condition + L"]") + found->second.code + L";";
  // The format's own code comes last and without a condition, so it takes the numbers that the
  // others leave.
  code += format->code;
  // Four empty sections hide numbers and texts alike, whereas an empty code would mean that there
  // is no format.
  return code.empty() ? L";;;" : code;
}
