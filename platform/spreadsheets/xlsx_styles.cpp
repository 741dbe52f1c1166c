/*
 * Reads the style part into lists and joins them into one finished format for each cell style.
 * begin tells the list it is in by the element at depth 2, and gathers fonts, fills and number
 * formats as they come. An xf of cellXfs then copies its font and fill by their places, so those
 * lists must stand before it. Cells get the finished formats, shared and constant, through at.
 */
#include "platform/spreadsheets/xlsx_styles.h"

#include <stdexcept>

#include "platform/spreadsheets/built_in_formats.h"
#include "platform/spreadsheets/indexed_colors.h"
#include "strings/characters.h"

namespace {

constexpr std::size_t kMostFormats = 65'536;

// An rgb value wins over a theme, and a theme over an index. Themes beyond the first two give the
// caller's color.
COLORREF colorOf(const XmlAttributes& attributes, COLORREF otherwise) {
  if (attributes.has("rgb")) return writtenColor(attributes.text("rgb"), otherwise);
  // The first two of a theme are those of paper and ink.
  const int theme = attributes.integer("theme", -1);
  if (theme >= 0) return theme == 0 ? RGB(255, 255, 255) : theme == 1 ? RGB(0, 0, 0) : otherwise;
  return attributes.has("indexed") ? indexedColor(attributes.integer("indexed", 0), otherwise) : otherwise;
}

int horizontalOf(std::string_view word) {
  static const std::map<std::string_view, int> words = {
      {"left", kLeft},         {"center", kCenter},           {"right", kRight},
      {"justify", kJustified}, {"distributed", kDistributed}, {"centerContinuous", kAcrossSelection}};
  const auto found = words.find(word);
  return found == words.end() ? kGeneralAlignment : found->second;
}

int verticalOf(std::string_view word) {
  static const std::map<std::string_view, int> words = {
      {"top", kTop}, {"center", kCenter}, {"justify", kJustified}, {"distributed", kDistributed}};
  const auto found = words.find(word);
  // "bottom" isn't in the table, as it is also what a missing or unknown word gives.
  return found == words.end() ? kBottom : found->second;
}

// Up to 90 upwards; from there on downwards.
int rotationOf(int stored) { return stored <= 90 ? stored : stored <= 180 ? 90 - stored : 0; }

template <typename Item>
Item& added(std::vector<Item>& items, Item item) {
  // Bounds how much a file can make the lists grow. The reference holds only until the next
  // addition.
  if (items.size() >= kMostFormats) throw std::runtime_error("the file has too many formats");
  return items.emplace_back(std::move(item));
}

}  // namespace

std::shared_ptr<const WorkbookFormat> XlsxStyles::at(int index) const {
  return index >= 0 && static_cast<std::size_t>(index) < formats_.size()
             ? formats_[static_cast<std::size_t>(index)]
             : nullptr;
}

void XlsxStyles::begin(std::string_view name, const XmlAttributes& attributes) {
  // The root has depth 1 and its lists depth 2. Without this, an xf of cellStyleXfs would count
  // among those of cellXfs and shift the places that cells name.
  if (++depth_ == 2) list_ = name;
  if (list_ == "numFmts" && name == "numFmt") {
    // Number formats beyond the limit are dropped, while too many fonts, fills or cell formats are
    // an error.
    if (numberFormats_.size() < kMostFormats)
      numberFormats_[attributes.integer("numFmtId", -1)] = text::fromUtf8(attributes.text("formatCode"));
  } else if (list_ == "fonts") {
    beginFont(name, attributes);
  } else if (list_ == "fills") {
    if (name == "fill") added(fills_, WorkbookFormat());
    if (fills_.empty()) return;
    // Only a solid pattern counts as a fill, and its color is the foreground one.
    if (name == "patternFill") fills_.back().hasFill = attributes.text("patternType") == "solid";
    if (name == "fgColor") fills_.back().fill = colorOf(attributes, 0xFFFFFF);
  } else if (list_ == "cellXfs" && name == "xf") {
    addFormat(attributes);
  } else if (list_ == "cellXfs" && name == "alignment" && !formats_.empty()) {
    // The alignment stands inside its xf, whose format is therefore the last one added.
    formats_.back()->horizontal = horizontalOf(attributes.text("horizontal"));
    formats_.back()->vertical = verticalOf(attributes.text("vertical"));
    // 45 stays 45, 135 becomes -45 and 255 becomes 0.
    formats_.back()->rotation = rotationOf(attributes.integer("textRotation", 0));
  }
}

void XlsxStyles::end(std::string_view) { --depth_; }

// A font element adds a default entry, which the elements inside it then change. For b, i and
// strike a missing val means yes, and for u it means a single line.
void XlsxStyles::beginFont(std::string_view name, const XmlAttributes& attributes) {
  if (name == "font") added(fonts_, WorkbookFormat());
  if (fonts_.empty()) return;
  WorkbookFormat& font = fonts_.back();
  if (name == "name")
    font.fontName = text::fromUtf8(attributes.text("val"));
  else if (name == "sz")
    font.fontSize = attributes.number("val", font.fontSize);
  else if (name == "b")
    font.isBold = attributes.isOn("val", true);
  else if (name == "i")
    font.isItalic = attributes.isOn("val", true);
  else if (name == "strike")
    font.isStruckOut = attributes.isOn("val", true);
  else if (name == "u")
    font.underlines = attributes.text("val") == "none"               ? 0
                      : attributes.text("val").starts_with("double") ? 2
                                                                     : 1;
  else if (name == "color")
    font.fontColor = colorOf(attributes, 0);
}

void XlsxStyles::addFormat(const XmlAttributes& attributes) {
  const auto placed = [&](const std::vector<WorkbookFormat>& all, std::string_view name) {
    const int place = attributes.integer(name, -1);
    return place >= 0 && static_cast<std::size_t>(place) < all.size() ? all[static_cast<std::size_t>(place)]
                                                                      : WorkbookFormat();
  };
  // The copy of the font's entry is the base; fill and number format are laid over it. A place
  // outside a list gives a default entry.
  auto format = std::make_shared<WorkbookFormat>(placed(fonts_, "fontId"));
  const WorkbookFormat fill = placed(fills_, "fillId");
  format->hasFill = fill.hasFill;
  format->fill = fill.hasFill ? fill.fill : format->fill;
  format->numberFormat = builtInFormat(attributes.integer("numFmtId", 0), numberFormats_);
  added(formats_, std::move(format));
}
