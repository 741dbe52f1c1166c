/*
 * Connects text styles with the host's font table: it finds the font a style is drawn with, fills
 * a style from its database record and looks for fonts that have a character. A typeface goes
 * before a file name, and loadStyleRec may turn the one into the other, so it can change what the
 * later getFont and isTtfFont answer.
 */
#include "kxgi/text_style.h"

#include "host/host.h"
#include "host/text/fonts.h"
#include "kxdb/text_style.h"

namespace {

const FontTable& fonts() { return Host::current().fonts; }

}  // namespace

const KxGiFont* KxGiTextStyleShadow::getFont() const {
  return &fonts().drawnAs(typeface_.isEmpty() ? fileName_ : typeface_);
}

bool KxGiTextStyleShadow::isTtfFont() const { return !typeface_.isEmpty(); }

KxTtfDescriptor KxGiTextStyleShadow::ttfdescriptor() const {
  // The character set goes into the bits from 8 up, so 204 becomes 0xCC00.
  return {static_cast<std::uint32_t>(charset_) << 8, fileName_, typeface_};
}

Kstx::ErrorStatus KxGiTextStyle::font(KxString& face, bool& bold, bool& italic, int& set, int& pitchOf,
                                      int& familyOf) const {
  face = typeface();
  bold = isBold();
  italic = isItalic();
  set = charset();
  pitchOf = pitch();
  familyOf = family();
  return Kstx::eOk;
}

Kstx::ErrorStatus KxGiTextStyle::loadStyleRec(KxDbDatabase*) {
  // A typeface may be given in place of a file.
  const KxGiFont* named = fonts().find(fileName());
  // A name that finds no font, or finds a shape file, stays a file name. Otherwise it becomes the
  // typeface as well, and isTtfFont turns true.
  if (typeface().isEmpty() && named && !named->isShapeFile) setTypeface(fileName());
  return getFont() ? Kstx::eOk : Kstx::eFileNotFound;
}

Kstx::ErrorStatus giFromDbTextStyle(KxGiTextStyle& style, KxDbObjectId recordId) {
  const KxDbObjectPointer<KxDbTextStyleTableRecord> record(recordId);
  // When the record can't be opened, the style keeps what it had.
  if (!record) return record.status();
  style.setFileName(record->fileName());
  style.setBigFontFileName(record->bigFontFileName());
  style.setTypeface(record->typeface());
  style.setBold(record->isBold());
  style.setItalic(record->isItalic());
  style.setCharset(record->charset());
  style.setPitch(record->pitch());
  style.setFamily(record->family());
  style.setTextSize(record->textSize());
  style.setXScale(record->xScale());
  style.setObliquingAngle(record->obliquingAngle());
  // The flag bits are masked one at a time, and a nonzero result counts as true.
  style.setBackward(record->flagBits() & KxDbTextStyleTableRecord::kBackwards);
  style.setUpsideDown(record->flagBits() & KxDbTextStyleTableRecord::kUpsideDown);
  style.setVertical(record->isVertical());
  return Kstx::eOk;
}

bool kxdbHasCharacter(KxDbDatabase*, const KxGiTextStyle& style, wchar_t character) {
  const KxString& bigFont = style.bigFontFileName();
  // The big font is asked when the main font lacks the character and the style names one.
  return style.getFont()->hasCharacter(character) ||
         (!bigFont.isEmpty() && fonts().drawnAs(bigFont).hasCharacter(character));
}

KxString kxgiSubstituteFont(const KxGiFont& font, wchar_t character) {
  return fonts().withCharacter(font, character).fontName;
}
