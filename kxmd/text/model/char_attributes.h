#pragma once

#include "kxdb/text_editor_attributes.h"

class TextStreamReader;
class TextStreamWriter;

// How a character of the edited text looks. Many fragments share one object, so none is changed once a
// fragment has it: an edit gives the fragment a changed copy.
class TextEditorCharAttributes : public KxDbTextEditorCharAttributes {
 public:
  TextEditorCharAttributes* clone() const override;

  void setFont(const KxString& name, bool shxFont) override;
  const KxString& font() const override { return font_; }
  void setCharset(int charset) override { charset_ = charset; }
  int charset() const override { return charset_; }
  void setPitchAndFamily(int pitchAndFamily) override { pitchAndFamily_ = pitchAndFamily; }
  int pitchAndFamily() const override { return pitchAndFamily_; }
  bool isShxFont() const override { return shxFont_; }
  bool hasShxFont() const override { return shxFont_; }
  void setBigFont(const KxString& name) override { bigFont_ = name; }
  const KxString& bigFont() const override { return bigFont_; }
  bool hasBigFont() const override { return !bigFont_.isEmpty(); }
  void setHeight(double height) override { height_ = height; }
  double height() const override { return height_; }

  void setBold(bool on) override { setStyle(kBold, on); }
  bool isBold() const override { return styleBits_ & kBold; }
  void setItalic(bool on) override { setStyle(kItalic, on); }
  bool isItalic() const override { return styleBits_ & kItalic; }
  void setStrikethrough(bool on) override { setStyle(kStrikethrough, on); }
  bool isStrikethrough() const override { return styleBits_ & kStrikethrough; }
  void setUnderline(bool on) override { setStyle(kUnderline, on); }
  bool isUnderline() const override { return styleBits_ & kUnderline; }
  void setOverline(bool on) override { setStyle(kOverline, on); }
  bool isOverline() const override { return styleBits_ & kOverline; }
  unsigned styleBits() const { return styleBits_; }
  void setStyleBits(unsigned bits) { styleBits_ = bits; }

  void setColor(const KxCmEntityColor& color) override { color_ = color; }
  const KxCmEntityColor& color() const override { return color_; }
  // Angles beyond 85 degrees lean to the other side.
  void setOblique(double degrees) override;
  double oblique() const override { return oblique_; }
  void setTracking(double factor) override { tracking_ = factor; }
  double tracking() const override { return tracking_; }
  void setWidthFactor(double factor) override { widthFactor_ = factor; }
  double widthFactor() const override { return widthFactor_; }
  void setVerticalAlignment(int alignment) override { verticalAlignment_ = alignment; }
  int verticalAlignment() const override { return verticalAlignment_; }

  // The font with all that belongs to it, but not the big font.
  void setFontOf(const TextEditorCharAttributes& other);
  void setSymbolFont();
  void setTechnicalFont();  // has signs that other fonts lack
  void clearLines();        // over, under and through the text

  // Whether both look the same; a font's kind follows from its name.
  bool isEqual(const TextEditorCharAttributes& other) const;

  // On the clipboard the height counts in heights of the text's default attributes.
  void writeToStream(TextStreamWriter& stream, double defaultHeight) const;
  void readFromStream(TextStreamReader& stream, double defaultHeight);

 private:
  enum StyleBit : unsigned { kBold = 1, kItalic = 2, kOverline = 4, kUnderline = 8, kStrikethrough = 16 };

  void setStyle(StyleBit bit, bool on) { styleBits_ = on ? styleBits_ | bit : styleBits_ & ~bit; }

  KxString font_;
  bool shxFont_ = false;
  KxString bigFont_;
  int charset_ = 0;
  int pitchAndFamily_ = 0;
  double height_ = 0;
  unsigned styleBits_ = 0;
  KxCmEntityColor color_;
  double oblique_ = 0;
  double tracking_ = 1;
  double widthFactor_ = 1;
  int verticalAlignment_ = 0;
};
