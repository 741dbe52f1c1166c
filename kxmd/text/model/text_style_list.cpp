/*
 * Finds the text styles that match a pattern and prints them to the text window. listTextStyles
 * asks for the pattern, collects the matches and prints each one through printTextStyleInfo, whose
 * helpers turn single properties into text. Whether a current style is passed decides the whole
 * form: with one the list is sorted, full and followed by the banner; without one it is short and
 * keeps the table's order.
 */
#include "text/model/text_style_list.h"

#include <algorithm>
#include <cmath>

#include "access/local_message.h"
#include "access/prompt_buffers.h"
#include "access/working_drawing.h"
#include "dialogs/length_field.h"
#include "kxbase/status.h"
#include "kxbase/wildcards.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxcore/text_window.h"
#include "kxcore/units.h"
#include "kxdb/database.h"
#include "kxgi/text_style.h"
#include "text/model/text_banners.h"
#include "text/model/text_settings.h"

namespace {

KxString typefaceOf(const KxDbTextStyleTableRecord& style) {
  KxGiTextStyle drawn;
  giFromDbTextStyle(drawn, style.objectId());
  return drawn.typeface();
}

struct FontText {
  KxString label;
  KxString font;
};

FontText fontFiles(const KxDbTextStyleTableRecord& style) {
  KxString files = style.fileName();
  // Both files in one text, parted by a comma, as in "txt.shx,big.shx".
  if (!style.bigFontFileName().isEmpty()) files += L"," + std::wstring(style.bigFontFileName().view());
  return {messageText(31117, L"字体文件"), files};
}

// A style whose file is a known shape font shows its files in both listings. Otherwise the full
// listing prefers the typeface and falls back to the files, while the short one prefers the files
// and falls back to the font's list name, or to the typeface if the font isn't found.
FontText fontText(StyleListing listing, const KxDbTextStyleTableRecord& style) {
  const bool hasFile = !style.fileName().isEmpty();
  const KxString typeface = typefaceOf(style);
  const KxGiFont* font = findFont(hasFile ? style.fileName() : typeface);
  if (hasFile && font && font->isShapeFile) return fontFiles(style);
  if (listing == StyleListing::Full)
    return typeface.isEmpty() ? fontFiles(style) : FontText{messageText(31118, L"字体"), typeface};
  if (hasFile) return fontFiles(style);
  return {messageText(31117, L"字体文件"), font ? font->listName : typeface};
}

// Cuts off the fraction, so 15.7 is shown as 15.
int obliqueDegrees(StyleListing listing, const KxDbTextStyleTableRecord& style) {
  constexpr double kRounding = 1e-9;  // of the way through radians
  double degrees = style.obliquingAngle() * 180 / M_PI;
  // A slant to the left may be stored as nearly a full turn: 345 becomes -15 in the full listing,
  // and stays 345 in the short one. The small excess over 180 keeps 180 itself positive despite
  // rounding.
  if (listing == StyleListing::Full && degrees > 180.0000000001) degrees -= 360;
  // The way through radians can turn 15 into 14.999999999999998, which the cast would cut to 14.
  // The nudge goes away from zero, so -15 survives too.
  return static_cast<int>(degrees + std::copysign(kRounding, degrees));
}

KxString generationText(const KxDbTextStyleTableRecord& style) {
  KxString text;
  if (style.flagBits() & KxDbTextStyleTableRecord::kBackwards) text += messageText(31110, L"反向 ").view();
  if (style.flagBits() & KxDbTextStyleTableRecord::kUpsideDown) text += messageText(31111, L"倒置 ").view();
  if (style.isVertical()) text += messageText(31112, L"垂直 ").view();
  // The words above end in a space, so that several can follow each other; the normal word appears
  // only when none applies.
  return text.isEmpty() ? messageText(31113, L"常规") : text;
}

KxString shownFactor(double factor) {
  constexpr int kDecimal = 2, kPlaces = 4;  // in whatever units lengths are shown
  KxString shown;
  kxdbRToS3(factor, kDecimal, kPlaces, shown);
  return shown;
}

}  // namespace

std::vector<OpenTextStyle> collectMatchingTextStyles(const KxString& pattern) {
  std::vector<OpenTextStyle> styles;
  const KxDbDatabase* drawing = workingDrawing();
  if (!drawing) return styles;
  const KxDbObjectPointer<KxDbTextStyleTable> table(drawing->symbolTableId(KxDbTextStyleTable::desc()));
  if (!table) return styles;
  // Records that can't be opened are passed over. Matches are moved into the result and so stay
  // open as long as it lives.
  for (const KxDbObjectId& id : table->recordIds())
    if (OpenTextStyle style(id); style && kxutWcMatchEx(style->getName(), pattern, true) == RTNORM)
      styles.push_back(std::move(style));
  return styles;
}

void printTextStyleInfo(StyleListing listing, const KxDbTextStyleTableRecord& style) {
  const FontText font = fontText(listing, style);
  // Every placeholder is a string, which is why the degrees are formatted first. A translated
  // message must keep the seven placeholders in this order.
  kxutPrintf(
      messageText(31114, L"\n样式名: \"%s\"  %s: %s\n    高度: %s  宽度因子: %s  倾斜角度: %s\n    生成: %s"),
      style.getName(), font.label, font.font, shownLength(style.textSize()), shownFactor(style.xScale()),
      text::format(L"%d", obliqueDegrees(listing, style)), generationText(style));
}

bool listTextStyles(const std::optional<KxString>& current, const KxString& justification,
                    bool isCurrentInvalid) {
  wchar_t answer[132];
  kxedInitGet(RSG_NONULL, nullptr);
  // A cancel leaves before anything is printed.
  if (getStringBuf132(1, messageText(31106, L"\n输入要列出的文字样式 <*>: "), answer) != RTNORM) return false;
  const std::wstring_view pattern = text::trim(answer);
  kxedTextScr();
  kxutPrintf(L"%s", messageText(31107, L"\n文字样式: "));

  // An empty answer lists all styles, as the prompt's default says.
  std::vector<OpenTextStyle> styles = collectMatchingTextStyles(pattern.empty() ? L"*" : pattern);
  if (styles.empty()) kxutPrintf(L"%s", messageText(31108, L"  未找到匹配的文字样式。\n"));
  if (current)
    std::stable_sort(styles.begin(), styles.end(), [](const OpenTextStyle& a, const OpenTextStyle& b) {
      // Ignores case; names that differ only in case keep the table's order.
      return a->getName().compareNoCase(b->getName().view()) < 0;
    });
  for (const OpenTextStyle& style : styles) {
    kxutPrintf(L"\n");
    printTextStyleInfo(current ? StyleListing::Full : StyleListing::Short, *style);
  }
  kxutPrintf(L"\n");
  kxutPrintf(messageText(31109, L"\n当前文字样式:%s\n"),
             current ? *current : KxString(text::format(L"\"%s\"", currentTextStyleName())));
  if (current && !isCurrentInvalid) showTextBanner(*current, justification);
  return true;
}
