/*
 * Holds a fixed table of fonts and finds substitutes in it. Names are looked up through find, with
 * fallbacks in drawnAs, while withCharacter goes by the ranges of characters that each font lists.
 * The answers point into the table's own vector, so they last only as long as that vector stays
 * unchanged.
 */
#include "host/text/fonts.h"

#include <algorithm>

namespace {

using Ranges = std::vector<std::pair<wchar_t, wchar_t>>;

const std::pair<wchar_t, wchar_t> kLatin{0x20, 0x17F};
const std::pair<wchar_t, wchar_t> kGreekAndCyrillic{0x370, 0x4FF};
const std::pair<wchar_t, wchar_t> kPunctuation{0x2010, 0x2044};
// These lists are filled at program start; a FontTable built by another file's static
// initialisation could find them still empty.
const Ranges kChinese{{0x3000, 0x30FF}, {0x4E00, 0x9FFF}, {0xFF01, 0xFF60}};
// Signs of drawings that few fonts have.
const Ranges kDrawingSigns{{0x2082, 0x2082}, {0x2104, 0x2104}, {0x214A, 0x214A}, {0x2205, 0x2205},
                           {0x2220, 0x2220}, {0x2248, 0x2261}, {0xE100, 0xE102}, {0xE200, 0xE200}};

// Takes the first list by value, so the shared constants stay as they are.
Ranges join(Ranges ranges, const Ranges& more) {
  ranges.insert(ranges.end(), more.begin(), more.end());
  return ranges;
}

KxGiFont typeface(const wchar_t* name, int charset, int pitch, int family, Ranges characters) {
  return {.fontName = name,
          .listName = name,
          .charset = charset,
          .pitch = pitch,
          .family = family,
          .belowBaseline = -0.25,
          .characters = std::move(characters)};
}

KxGiFont shapeFile(const wchar_t* file, const wchar_t* listName, int charset, Ranges characters) {
  return {.fontName = file,
          .listName = listName,
          .isShapeFile = true,
          .charset = charset,
          .belowBaseline = -0.3,
          .characters = std::move(characters)};
}

}  // namespace

KxGiFontTable::~KxGiFontTable() = default;

bool KxGiFont::hasCharacter(wchar_t character) const {
  return std::any_of(characters.begin(), characters.end(), [&](const auto& range) {
    // Both ends of a range belong to it.
    return character >= range.first && character <= range.second;
  });
}

FontTable::FontTable()
    : fonts{shapeFile(L"txt.shx", L"txt", 0, {{0x20, 0x7E}, {0xB0, 0xB1}, {0x2205, 0x2205}}),
            shapeFile(L"hztxt.shx", L"hztxt", 134, kChinese),
            typeface(L"Kestrel Sans", 0, 2, 2, {kLatin, kGreekAndCyrillic, kPunctuation}),
            typeface(L"Kestrel Song", 134, 2, 0, join({kLatin, kPunctuation}, kChinese)),
            typeface(L"ISOCPEUR", 0, 2, 2, join({kLatin, kPunctuation}, kDrawingSigns)),
            typeface(L"Symbol", 2, 2, 1, {{0x20, 0x7E}, {0xB7, 0xB7}})} {}

const KxGiFont* FontTable::at(int index) const {
  return index >= 0 && index < count() ? &fonts[static_cast<std::size_t>(index)] : nullptr;
}

const KxGiFont* FontTable::find(const wchar_t* name) const {
  const auto found = std::find_if(fonts.begin(), fonts.end(), [&](const KxGiFont& font) {
    // Compares the file or face name without regard to case, not the list name; null is looked up
    // as an empty name.
    return font.fontName.compareNoCase(name ? name : L"") == 0;
  });
  return found == fonts.end() ? nullptr : &*found;
}

const KxGiFont& FontTable::drawnAs(const KxString& name) const {
  // Tries the name, the name with .shx, then the alternate in the same two ways. When all fail,
  // the first font of the table serves, so the table must not be empty.
  for (const KxString& wanted : {name, KxString(alternate)})
    for (const KxString& spelling : {wanted, wanted + L".shx"})
      if (const KxGiFont* font = find(spelling)) return *font;
  return fonts.front();
}

const KxGiFont& FontTable::withCharacter(const KxGiFont& preferred, wchar_t character) const {
  if (preferred.hasCharacter(character)) return preferred;
  // Shape files are never substitutes: for U+2205 the search passes over txt.shx, which has it,
  // and takes the first typeface that does. The order of the table decides between several.
  const auto found = std::find_if(fonts.begin(), fonts.end(), [&](const KxGiFont& font) {
    return !font.isShapeFile && font.hasCharacter(character);
  });
  return found == fonts.end() ? preferred : *found;
}
