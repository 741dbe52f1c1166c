/*
 * Lets the text engine and its services read and set how a character looks through pure virtual
 * calls, with no data held here. A change goes from clone() through the setters to
 * KxDbTextEditorServices::internAttributes(), and the answer of that goes to
 * KxDbTextEditorFragment::setAttributes().
 */
#pragma once

#include "kxbase/string.h"
#include "kxdb/color.h"

// How a character of a text under edit looks. The text engine changes only copies and has them interned.
class KxDbTextEditorCharAttributes {
 public:
  virtual KxDbTextEditorCharAttributes* clone() const = 0;
  // Name and kind go in together, as isShxFont() has no setter of its own: to change the name
  // alone, pass the present kind again.
  virtual void setFont(const KxString& name, bool shxFont) = 0;
  virtual const KxString& font() const = 0;
  virtual void setCharset(int charset) = 0;
  virtual int charset() const = 0;
  virtual void setPitchAndFamily(int pitchAndFamily) = 0;
  virtual int pitchAndFamily() const = 0;
  virtual bool isShxFont() const = 0;
  virtual void setBigFont(const KxString& name) = 0;
  virtual const KxString& bigFont() const = 0;
  virtual bool hasBigFont() const = 0;
  virtual void setHeight(double height) = 0;
  virtual double height() const = 0;
  virtual void setBold(bool on) = 0;
  virtual bool isBold() const = 0;
  virtual void setItalic(bool on) = 0;
  virtual bool isItalic() const = 0;
  virtual void setStrikethrough(bool on) = 0;
  virtual bool isStrikethrough() const = 0;
  virtual void setUnderline(bool on) = 0;
  virtual bool isUnderline() const = 0;
  virtual void setOverline(bool on) = 0;
  virtual bool isOverline() const = 0;
  virtual void setColor(const KxCmEntityColor& color) = 0;
  virtual const KxCmEntityColor& color() const = 0;
  virtual void setOblique(double degrees) = 0;
  virtual double oblique() const = 0;
  virtual void setTracking(double factor) = 0;
  virtual double tracking() const = 0;
  virtual void setWidthFactor(double factor) = 0;
  virtual double widthFactor() const = 0;
  virtual void setVerticalAlignment(int alignment) = 0;
  virtual int verticalAlignment() const = 0;
  virtual ~KxDbTextEditorCharAttributes();
  // Stays behind the destructor: common ABIs number virtual functions in the order of their
  // declaration, so moving it shifts slots for callers compiled earlier.
  virtual bool hasShxFont() const = 0;
};
