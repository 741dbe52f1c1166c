#pragma once

#include <cstdint>

#include "kxbase/string.h"

// A colour as one word: the method above, its value in the three bytes below.
class KxCmEntityColor {
 public:
  enum ColorMethod : std::uint8_t { kByLayer = 0xC0, kByBlock = 0xC1, kByColor = 0xC2, kByACI = 0xC3 };

  constexpr KxCmEntityColor(ColorMethod method = kByColor, std::uint32_t value = 0)
      : word_(std::uint32_t{method} << 24 | (value & 0xFFFFFF)) {}

  ColorMethod colorMethod() const { return static_cast<ColorMethod>(word_ >> 24); }
  bool isByLayer() const { return colorMethod() == kByLayer; }
  bool isByBlock() const { return colorMethod() == kByBlock; }
  bool isByColor() const { return colorMethod() == kByColor; }
  bool isByACI() const { return colorMethod() == kByACI; }

  std::uint8_t red() const { return static_cast<std::uint8_t>(word_ >> 16); }
  std::uint8_t green() const { return static_cast<std::uint8_t>(word_ >> 8); }
  std::uint8_t blue() const { return static_cast<std::uint8_t>(word_); }
  void setRGB(std::uint8_t red, std::uint8_t green, std::uint8_t blue) {
    word_ = std::uint32_t{kByColor} << 24 | std::uint32_t{red} << 16 | std::uint32_t{green} << 8 | blue;
  }
  // 1 to 255 from the index; 0 means by block and 256 by layer.
  void setColorIndex(std::uint16_t index) {
    *this = index == 0     ? KxCmEntityColor(kByBlock)
            : index == 256 ? KxCmEntityColor(kByLayer)
                           : KxCmEntityColor(kByACI, index);
  }

  // Of the nearest colour that has an index.
  std::uint16_t colorIndex() const;
  // What a colour index looks like.
  static KxCmEntityColor lookUpRGB(std::uint8_t index);

  std::uint32_t getRGBM() const { return word_; }
  void setRGBM(std::uint32_t word) { word_ = word; }

  friend bool operator==(const KxCmEntityColor&, const KxCmEntityColor&) = default;

 private:
  std::uint32_t word_;
};

// How much can be seen through something. All bits are 0 for what the layer says.
class KxCmTransparency {
 public:
  enum TransparencyMethod : std::uint8_t { kByLayer = 0, kByBlock = 1, kByAlpha = 2 };

  constexpr KxCmTransparency(TransparencyMethod method = kByLayer)
      : word_(std::uint32_t{method} << 24 | (method == kByAlpha ? 0xFF : 0)) {}
  // From 0, which can't be seen, to 255.
  static constexpr KxCmTransparency fromAlpha(std::uint8_t alpha) {
    KxCmTransparency result(kByAlpha);
    result.word_ = std::uint32_t{kByAlpha} << 24 | alpha;
    return result;
  }

  TransparencyMethod method() const { return static_cast<TransparencyMethod>(word_ >> 24); }
  bool isByLayer() const { return method() == kByLayer; }
  bool isByBlock() const { return method() == kByBlock; }
  bool isByAlpha() const { return method() == kByAlpha; }
  std::uint8_t alpha() const { return isByAlpha() ? static_cast<std::uint8_t>(word_) : 0xFF; }

  std::uint32_t serializeOut() const { return word_; }
  void serializeIn(std::uint32_t word) { word_ = word; }

  friend bool operator==(const KxCmTransparency&, const KxCmTransparency&) = default;

 private:
  std::uint32_t word_;
};

// A colour that may carry its name in a colour book.
class KxCmColor : public KxCmEntityColor {
 public:
  using KxCmEntityColor::KxCmEntityColor;

  const KxCmEntityColor& entityColor() const { return *this; }
  std::uint32_t color() const { return getRGBM(); }

  const KxString& colorName() const { return name_; }
  const KxString& bookName() const { return book_; }
  void setNames(const KxString& name, const KxString& book) {
    name_ = name;
    book_ = book;
  }

  friend bool operator==(const KxCmColor&, const KxCmColor&) = default;

 private:
  KxString name_;
  KxString book_;
};
