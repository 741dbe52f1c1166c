/*
 * Converts character looks between the editor's attributes and the rich edit format, in both
 * directions. Sizes go through a ratio: the default size of the format stands for the reference
 * height, and other heights scale with it. Colours pass through what is seen on the screen, so the
 * way back has to recover kinds that a plain RGB value can't express.
 */
#include "text/editor/rich_text_format.h"

#include <algorithm>

#include "access/variables.h"
#include "kxdb/screen_color.h"
#include "text/model/tolerance.h"

namespace {

constexpr int kSizeStep = 10;

struct EffectRow {
  DWORD effect;
  bool (TextEditorCharAttributes::*get)() const;
  void (TextEditorCharAttributes::*set)(bool on);
};
constexpr EffectRow kEffects[] = {
    {CFE_BOLD, &TextEditorCharAttributes::isBold, &TextEditorCharAttributes::setBold},
    {CFE_ITALIC, &TextEditorCharAttributes::isItalic, &TextEditorCharAttributes::setItalic},
    {CFE_UNDERLINE, &TextEditorCharAttributes::isUnderline, &TextEditorCharAttributes::setUnderline},
    {CFE_STRIKEOUT, &TextEditorCharAttributes::isStrikethrough, &TextEditorCharAttributes::setStrikethrough},
};

// What stands for no colour of its own reads as black.
COLORREF seenColor(const KxCmEntityColor& color) {
  const KxCmEntityColor seen =
      color.isByACI() ? KxCmEntityColor::lookUpRGB(static_cast<std::uint8_t>(color.getRGBM())) : color;
  return color.isByLayer() || color.isByBlock() ? 0 : colorOnScreen(seen);
}

KxCmEntityColor colorFrom(COLORREF seen, const KxCmEntityColor& before) {
  // The order matters. A colour that looks the same as before keeps its kind, such as by block or
  // an index. After that black reads as by layer, because seenColor gives 0 for it; the rest
  // become colours of their own.
  if (seen == seenColor(before)) return before;
  if (seen == seenColor(KxCmEntityColor::kByLayer)) return KxCmEntityColor::kByLayer;
  return colorFromScreen(seen);
}

}  // namespace

void attributesToCharFormat(const TextEditorCharAttributes& attributes, double referenceHeight,
                            int defaultSize, CHARFORMAT2W& format) {
  format.dwMask |= CFM_COLOR | CFM_SIZE;
  format.crTextColor = seenColor(attributes.color());
  // With a default of 200, a height of 5 against a reference of 2.5 gives 400. A reference of zero
  // gives the default size.
  const double ratio = isZero(referenceHeight) ? 1 : attributes.height() / referenceHeight;
  constexpr double kMostSize = 32'000;
  const int size = static_cast<int>(std::clamp(defaultSize * ratio, 1.0, kMostSize));
  // Rounds up to a multiple of ten, so 203 becomes 210 and the least size is 10.
  format.yHeight = (size + kSizeStep - 1) / kSizeStep * kSizeStep;
  format.dwEffects = 0;
  for (const EffectRow& row : kEffects) {
    format.dwMask |= row.effect;
    if ((attributes.*row.get)()) format.dwEffects |= row.effect;
  }
  if (attributes.isShxFont()) return;
  format.dwMask |= CFM_FACE | CFM_CHARSET;
  // Clears the former name, so that nothing of it is left behind a shorter one. The copy stops one
  // short of the array and keeps its closing zero.
  std::fill(std::begin(format.szFaceName), std::end(format.szFaceName), L'\0');
  attributes.font().view().copy(format.szFaceName, LF_FACESIZE - 1);
  format.bCharSet = static_cast<BYTE>(attributes.charset());
  format.bPitchAndFamily = static_cast<BYTE>(attributes.pitchAndFamily());
}

void charFormatToAttributes(const CHARFORMAT2W& format, int defaultSize,
                            TextEditorCharAttributes& attributes) {
  for (const EffectRow& row : kEffects)
    if (format.dwMask & row.effect) (attributes.*row.set)((format.dwEffects & row.effect) != 0);
  if (format.dwMask & CFM_COLOR) attributes.setColor(colorFrom(format.crTextColor, attributes.color()));
  if (format.dwMask & CFM_SIZE && defaultSize > 0) {
    const double factor = static_cast<double>(format.yHeight) / defaultSize;
    const double usual = realVariable(L"TEXTSIZE").value_or(0);
    // The height stays if it already equals the factor times TEXTSIZE. Otherwise it is scaled:
    // size 400 on a default of 200 turns 2.5 into 5 when TEXTSIZE is 2.5, but leaves it at 2.5
    // when TEXTSIZE is 1.25.
    if (!isSame(factor * usual, attributes.height())) attributes.setHeight(factor * attributes.height());
  }
  // An empty name or System counts as no choice of font, and the charset and pitch are then left
  // alone too.
  if (!(format.dwMask & CFM_FACE) || text::equalNoCase(format.szFaceName, L"System") || !format.szFaceName[0])
    return;
  attributes.setFont(format.szFaceName, false);
  attributes.setCharset(format.bCharSet);
  attributes.setPitchAndFamily(format.bPitchAndFamily);
}
