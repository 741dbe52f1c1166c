/*
 * Holds the changes of attributes that touch several fields or need a conversion, and the
 * comparison by which AttributeTable::intern recognises equal ones.
 */
#include "text/model/char_attributes.h"

#include "text/model/tolerance.h"

TextEditorCharAttributes* TextEditorCharAttributes::clone() const {
  return new TextEditorCharAttributes(*this);
}

void TextEditorCharAttributes::setFont(const KxString& name, bool shxFont) {
  font_ = name;
  shxFont_ = shxFont;
}

void TextEditorCharAttributes::setOblique(double degrees) {
  constexpr double kSteepest = 85;
  // 350 becomes -10, while 85 itself stays, also when rounding puts it slightly above.
  oblique_ = degrees > kSteepest + kTolerance ? degrees - 360 : degrees;
}

void TextEditorCharAttributes::setFontOf(const TextEditorCharAttributes& other) {
  setFont(other.font_, other.shxFont_);
  charset_ = other.charset_;
  pitchAndFamily_ = other.pitchAndFamily_;
}

void TextEditorCharAttributes::setSymbolFont() {
  setFont(L"Symbol", false);
  charset_ = 2;
  pitchAndFamily_ = 18;
}

void TextEditorCharAttributes::setTechnicalFont() {
  setFont(L"ISOCPEUR", false);
  charset_ = 0;
  pitchAndFamily_ = 34;
}

// Bold and italic stay: bits 13, which are bold, overline and underline, become 1.
void TextEditorCharAttributes::clearLines() { styleBits_ &= ~(kOverline | kUnderline | kStrikethrough); }

// Height, angle, tracking and width factor are compared with isSame, so tiny differences don't
// count; the rest is compared with ==.
bool TextEditorCharAttributes::isEqual(const TextEditorCharAttributes& other) const {
  return this == &other ||
         (font_ == other.font_ && bigFont_ == other.bigFont_ && charset_ == other.charset_ &&
          pitchAndFamily_ == other.pitchAndFamily_ && isSame(height_, other.height_) &&
          styleBits_ == other.styleBits_ && color_ == other.color_ && isSame(oblique_, other.oblique_) &&
          isSame(tracking_, other.tracking_) && isSame(widthFactor_, other.widthFactor_) &&
          verticalAlignment_ == other.verticalAlignment_);
}
