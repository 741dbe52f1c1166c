/*
 * Keeps the look of text as plain values and leaves the search for real fonts to separate calls.
 * Two property lists go through one macro, which turns each entry into a member with its getter
 * and setter. The font names and traits land in the base class, size, slant and effects in the
 * class derived from it. Setters only store their value; loadStyleRec is the step that takes a
 * drawing.
 */
#pragma once

#include <cstdint>

#include "kxbase/status.h"
#include "kxgi/font.h"

class KxDbDatabase;

struct KxTtfDescriptor {
  std::uint32_t flags = 0;  // the charset stands in the second byte
  KxString fileName;
  KxString typeface;
};

#define KXGI_FONT_PROPERTIES(P)                        \
  P(KxString, fileName, setFileName, {})               \
  P(KxString, bigFontFileName, setBigFontFileName, {}) \
  P(KxString, typeface, setTypeface, {})               \
  P(bool, isBold, setBold, false)                      \
  P(bool, isItalic, setItalic, false)                  \
  P(int, charset, setCharset, 0)                       \
  P(int, pitch, setPitch, 0)                           \
  P(int, family, setFamily, 0)

// Slant is in radians, so 15 degrees go in as about 0.262.
#define KXGI_TEXT_STYLE_PROPERTIES(P)               \
  P(double, textSize, setTextSize, 0)               \
  P(double, xScale, setXScale, 1)                   \
  P(double, obliquingAngle, setObliquingAngle, 0)   \
  P(double, trackingPercent, setTrackingPercent, 1) \
  P(bool, isBackward, setBackward, false)           \
  P(bool, isUpsideDown, setUpsideDown, false)       \
  P(bool, isVertical, setVertical, false)           \
  P(bool, isUnderlined, setUnderlined, false)       \
  P(bool, isOverlined, setOverlined, false)         \
  P(bool, isStrikethrough, setStrikethrough, false)

// An entry named textSize becomes the member textSize_. The expansion ends in a private section,
// so a class must write its own access label after the list. Getters return references, which show
// later changes and end with the style.
#define KXGI_PROPERTY(Type, name, setter, initial)    \
 public:                                              \
  const Type& name() const { return name##_; }        \
  void setter(const Type& value) { name##_ = value; } \
                                                      \
 private:                                             \
  Type name##_ = initial;

// The fonts of a style.
class KxGiTextStyleShadow {
  KXGI_FONT_PROPERTIES(KXGI_PROPERTY)

 public:
  // What the style draws with, another font when its own is missing.
  const KxGiFont* getFont() const;
  bool isTtfFont() const;
  KxTtfDescriptor ttfdescriptor() const;
};

// How text is drawn and measured. Angles are in radians.
class KxGiTextStyle : public KxGiTextStyleShadow {
  KXGI_TEXT_STYLE_PROPERTIES(KXGI_PROPERTY)

 public:
  // File names aren't among the results; the base class has getters for them.
  Kstx::ErrorStatus font(KxString& typeface, bool& bold, bool& italic, int& charset, int& pitch,
                         int& family) const;
  // Finds the fonts for a drawing.
  Kstx::ErrorStatus loadStyleRec(KxDbDatabase* database);
};
