#pragma once

#include <string>
#include <vector>

#include "kxgi/font.h"

// The fonts of this computer, as far as the application knows them.
class FontTable : public KxGiFontTable {
 public:
  FontTable();

  int count() const override { return static_cast<int>(fonts.size()); }
  const KxGiFont* at(int index) const override;
  const KxGiFont* find(const wchar_t* name) const override;

  // What is drawn with when this font is asked for; a file may be named without its extension.
  const KxGiFont& drawnAs(const KxString& name) const;
  // A font that has the character: the given one when it does, or when none does.
  const KxGiFont& withCharacter(const KxGiFont& preferred, wchar_t character) const;

  std::vector<KxGiFont> fonts;
  std::wstring alternate;  // for fonts that are missing
};
