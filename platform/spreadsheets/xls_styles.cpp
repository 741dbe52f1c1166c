/*
 * Collects fonts, number formats and cell formats in the order of their records, since other
 * records name fonts and cell formats by their places. A cell format holds just the numbers of its
 * font and number format; the two are joined into a full look when a cell first asks for it. The
 * fonts and number formats must therefore be read before that.
 */
#include "platform/spreadsheets/xls_styles.h"

#include "platform/spreadsheets/built_in_formats.h"
#include "platform/spreadsheets/indexed_colors.h"

namespace {

int horizontalOf(int code) {
  // Three bits of the code choose among eight entries, so the index stays in range. Code 4 has no
  // match here and counts as general.
  constexpr int kCodes[] = {kGeneralAlignment, kLeft,      kCenter,          kRight,
                            kGeneralAlignment, kJustified, kAcrossSelection, kDistributed};
  return kCodes[code & 7];
}

int verticalOf(int code) {
  constexpr int kCodes[] = {kTop, kCenter, kBottom, kJustified, kDistributed, kBottom, kBottom, kBottom};
  return kCodes[code & 7];
}

}  // namespace

void XlsStyles::addFont(XlsRecord& record, const XlsTexts& texts) {
  constexpr int kItalic = 2, kStruckOut = 8, kBolder = 600, kTwipsOfPoint = 20;
  WorkbookFormat font;
  font.fontSize = static_cast<double>(record.word()) / kTwipsOfPoint;
  const int flags = record.word();
  font.isItalic = flags & kItalic;
  font.isStruckOut = flags & kStruckOut;
  font.fontColor = indexedColor(record.word(), 0);
  font.isBold = record.word() >= kBolder;
  record.word();  // above or below the line
  // Two bits keep single and double apart and drop the accounting kinds: 0x21 becomes 1, 0x22
  // becomes 2.
  const int line = record.byte() & 3;
  font.underlines = line;
  constexpr std::size_t kName = 14;
  record.moveTo(kName);
  const std::size_t letters = record.byte();
  font.fontName = record.text(letters, texts);
  fonts_.push_back(std::move(font));
}

void XlsStyles::addNumberFormat(XlsRecord& record, const XlsTexts& texts) {
  const int number = record.word();
  const std::size_t letters = texts.areUnicode ? record.word() : record.byte();
  numberFormats_[number] = record.text(letters, texts);
}

void XlsStyles::addFormat(XlsRecord& record, const XlsTexts& texts) {
  Format format{record.word(), record.word(), {}};
  record.word();
  const int alignment = record.byte(), turned = record.byte();
  format.look.horizontal = horizontalOf(alignment);
  format.look.vertical = verticalOf(alignment >> 4);
  // Up to 90 the text turns upwards; from 91 to 180 it turns downwards, so 135 becomes -45. Larger
  // values, such as 255 for stacked letters, count as unturned.
  if (texts.areUnicode) format.look.rotation = turned <= 90 ? turned : turned <= 180 ? 90 - turned : 0;
  const std::size_t patternAt = texts.areUnicode ? 17 : 10, colorAt = texts.areUnicode ? 18 : 8;
  record.moveTo(patternAt);
  constexpr int kSolid = 1;
  // The pattern has six bits: the upper ones of its byte in the newer layout, the lower ones in
  // the older.
  const int pattern = texts.areUnicode ? record.byte() >> 2 : record.byte() & 0x3F;
  record.moveTo(colorAt);
  format.look.hasFill = pattern == kSolid;
  if (format.look.hasFill) format.look.fill = indexedColor(record.word() & 0x7F, 0xFFFFFF);
  formats_.push_back(std::move(format));
}

std::shared_ptr<const WorkbookFormat> XlsStyles::at(std::size_t index) {
  if (index >= formats_.size()) return nullptr;
  // A reference into the map, so that the look stored at the end is shared by later cells of the
  // same format.
  auto& made = made_[index];
  if (made) return made;
  const Format& format = formats_[index];
  // No font has the number 4.
  const std::size_t font = format.font > 4 ? format.font - 1 : format.font;
  // Font 6 is at place 5, while font 3 is at 3. A font beyond the list gives way to the usual one.
  auto look = std::make_shared<WorkbookFormat>(font < fonts_.size() ? fonts_[font] : WorkbookFormat());
  look->hasFill = format.look.hasFill;
  look->fill = format.look.fill;
  look->horizontal = format.look.horizontal;
  look->vertical = format.look.vertical;
  look->rotation = format.look.rotation;
  look->numberFormat = builtInFormat(format.numberFormat, numberFormats_);
  return made = look;
}
