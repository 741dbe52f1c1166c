#pragma once

#include <optional>

#include "kxbase/string.h"
#include "kxdb/color.h"
#include "text/model/location.h"
#include "text/model/paragraph_format.h"

// Whether a text is bold or italic. Fonts of the host's own have no such style.
struct TextEditorStyleState {
  bool fontUniform = true;
  std::optional<bool> value;  // none when it is mixed or the font can't have it
};

// The properties of the selected text, or of the text that is typed next. A getter answers none when the text
// has several values.
class TextEditorSelectionBase {
 public:
  virtual TextEditorLocation location() const = 0;

  virtual bool isShxFont() const = 0;   // of the whole text
  virtual bool hasShxFont() const = 0;  // of some of it
  virtual void setFont(const KxString& name, bool shxFont) = 0;
  virtual std::optional<KxString> getFont() const = 0;  // as fonts are called in lists
  // With a font only where the text has that one.
  virtual void setCharset(int charset, const KxString& ofFont = {}) = 0;
  virtual std::optional<int> getCharset() const = 0;
  virtual void setPitchAndFamily(int pitchAndFamily, const KxString& ofFont = {}) = 0;
  virtual std::optional<int> getPitchAndFamily() const = 0;
  virtual void setBigFont(const KxString& name) = 0;
  virtual std::optional<KxString> getBigFont() const = 0;
  virtual void setHeight(double height) = 0;
  virtual std::optional<double> getHeight() const = 0;

  virtual void setBold(bool on) = 0;
  virtual TextEditorStyleState getBold() const = 0;
  virtual void setItalic(bool on) = 0;
  virtual TextEditorStyleState getItalic() const = 0;
  virtual void setStrikethrough(bool on) = 0;
  virtual std::optional<bool> getStrikethrough() const = 0;
  virtual void setUnderline(bool on) = 0;
  virtual std::optional<bool> getUnderline() const = 0;
  virtual void setOverline(bool on) = 0;
  virtual std::optional<bool> getOverline() const = 0;

  virtual void setColor(const KxCmEntityColor& color) = 0;
  virtual std::optional<KxCmEntityColor> getColor() const = 0;
  virtual void setAlignment(int alignment) = 0;
  virtual std::optional<int> getAlignment() const = 0;
  virtual void setLineSpacing(const TextEditorLineSpacing& spacing) = 0;
  virtual std::optional<TextEditorLineSpacing> getLineSpacing() const = 0;
  virtual void setOblique(double degrees) = 0;
  virtual std::optional<double> getOblique() const = 0;
  virtual void setTracking(double factor) = 0;
  virtual std::optional<double> getTracking() const = 0;
  virtual void setWidthFactor(double factor) = 0;
  virtual std::optional<double> getWidthFactor() const = 0;

 protected:
  ~TextEditorSelectionBase() = default;
};
