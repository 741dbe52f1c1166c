/*
 * Finds or makes text styles under numbered names. A search by font stops at the first style that
 * has the font or at the first free name, so pasting the same font again gives the same style
 * instead of a copy. Without a font the search passes over the styles it can open, and a new one
 * is added.
 */
#include "clipboard/paste/picture_styles.h"

#include "kxdb/text_style.h"
#include "strings/characters.h"
#include "strings/format.h"

namespace {

// The low four bits hold the pitch and the high four the family, so 0x22 gives 2 for both.
constexpr int kPitchBits = 0xF;

struct StyleFont {
  explicit StyleFont(const LOGFONTW& font)
      : typeface(font.lfFaceName),
        isBold(font.lfWeight >= FW_BOLD),
        isItalic(font.lfItalic != 0),
        charset(font.lfCharSet),
        pitch(font.lfPitchAndFamily & kPitchBits),
        family(font.lfPitchAndFamily >> 4) {}

  // Every property that giveTo sets is compared here. If one were set but not compared, a style
  // could be taken for a font that it doesn't fit.
  bool isOf(const KxDbTextStyleTableRecord& style) const {
    return text::equalNoCase(style.typeface().view(), typeface) && style.isBold() == isBold &&
           style.isItalic() == isItalic && style.charset() == charset && style.pitch() == pitch &&
           style.family() == family;
  }
  void giveTo(KxDbTextStyleTableRecord& style) const {
    style.setTypeface(typeface.c_str());
    style.setIsBold(isBold);
    style.setIsItalic(isItalic);
    style.setCharset(charset);
    style.setPitch(pitch);
    style.setFamily(family);
  }

  std::wstring typeface;
  bool isBold, isItalic;
  int charset, pitch, family;
};

// The first that is free or, for a font, that of a style which has it.
std::wstring uniqueTextStyleName(const KxDbTextStyleTable& styles, const std::wstring& base,
                                 const StyleFont* font) {
  // If WMF-Arial0 has another font and WMF-Arial1 has this one, the answer is WMF-Arial1. If
  // neither has it and WMF-Arial2 is free, the answer is that.
  for (int number = 0;; ++number) {
    const std::wstring name = base + std::to_wstring(number);
    KxDbObjectId id;
    if (styles.getIdAt(name.c_str(), id) != Kstx::eOk) return name;
    const KxDbObjectPointer<KxDbTextStyleTableRecord> style(id);
    if (!style || (font && font->isOf(*style))) return name;
  }
}

KxDbObjectId addStyle(KxDbTextStyleTable& styles, const std::wstring& name, const StyleFont* font) {
  KxDbObjectPointer<KxDbTextStyleTableRecord> style(new KxDbTextStyleTableRecord);
  style->setName(name.c_str());
  if (font) font->giveTo(*style);
  // The id is asked for only after the table has taken the record. A refused record gives a null
  // id.
  return styles.add(style.get()) == Kstx::eOk ? style->objectId() : KxDbObjectId();
}

KxDbObjectPointer<KxDbTextStyleTable> openStyles(KxDbDatabase& drawing) {
  return KxDbObjectPointer<KxDbTextStyleTable>(drawing.symbolTableId(KxDbTextStyleTable::desc()),
                                               KxDb::kForWrite);
}

}  // namespace

void makeSystemStyle(KxDbDatabase& drawing) {
  const auto styles = openStyles(drawing);
  if (styles) addStyle(*styles, uniqueTextStyleName(*styles, L"WMF-System", nullptr), nullptr);
}

KxDbObjectId textStyleForFont(KxDbDatabase& drawing, const LOGFONTW& description) {
  const auto styles = openStyles(drawing);
  if (!styles) return {};
  const StyleFont font(description);
  const std::wstring name = uniqueTextStyleName(*styles, L"WMF-" + font.typeface, &font);
  KxDbObjectId id;
  // A name that is already there stands for a style to be used again, so only a free one leads to
  // a new style.
  return styles->getIdAt(name.c_str(), id) == Kstx::eOk ? id : addStyle(*styles, name, &font);
}
