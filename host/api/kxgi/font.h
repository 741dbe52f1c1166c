#pragma once

#include <utility>
#include <vector>

#include "kxbase/string.h"

// A font that the application can draw with.
struct KxGiFont {
  KxString fontName;  // a typeface, or the name of a font file
  KxString listName;
  bool isShapeFile = false;
  bool isHidden = false;
  int charset = 0;
  int pitch = 0;
  int family = 0;
  double height = 1;         // from the baseline to the top of its capitals
  double belowBaseline = 0;  // how deep its letters reach, below 0
  std::vector<std::pair<wchar_t, wchar_t>> characters;

  int pitchAndFamily() const { return family * 16 + pitch; }
  bool hasCharacter(wchar_t character) const;
};

class KxGiFontTable {
 public:
  virtual ~KxGiFontTable();
  virtual int count() const = 0;
  virtual const KxGiFont* at(int index) const = 0;
  // By the name of a typeface or font file, in any case; null when there is no such font.
  virtual const KxGiFont* find(const wchar_t* name) const = 0;
};

// The name of a font that has the character, when the given one lacks it.
KxString kxgiSubstituteFont(const KxGiFont& font, wchar_t character);
