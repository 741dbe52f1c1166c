/*
 * Keeps text styles as records of a symbol table and turns them into what drawing needs.
 * giFromDbTextStyle() fills a KxGiTextStyle from the id of a record and reports by its status; a
 * style in that form is also what kxdbHasCharacter() takes.
 */
#pragma once

#include "kxdb/annotation_members.h"
#include "kxdb/symbol_table.h"

// Declaring it is enough for the references below; code that makes one needs the full definition.
class KxGiTextStyle;

// A style names its font either by files or by a typeface.
#define KXDB_TEXT_STYLE_MEMBERS(F, OWN)                \
  KXDB_ANNOTATION_MEMBERS(F)                           \
  F(KxString, fileName, setFileName, {})               \
  F(KxString, bigFontFileName, setBigFontFileName, {}) \
  F(KxString, typeface, setTypeface, {})               \
  F(bool, isBold, setIsBold, false)                    \
  F(bool, isItalic, setIsItalic, false)                \
  F(int, charset, setCharset, 0)                       \
  F(int, pitch, setPitch, 0)                           \
  F(int, family, setFamily, 0)                         \
  F(double, textSize, setTextSize, 0)                  \
  F(double, xScale, setXScale, 1)                      \
  F(double, obliquingAngle, setObliquingAngle, 0)      \
  F(int, flagBits, setFlagBits, 0)                     \
  F(bool, isShapeFile, setIsShapeFile, false)          \
  F(bool, isVertical, setIsVertical, false)

class KxDbTextStyleTableRecord : public KxDbSymbolTableRecord {
  KXRX_DECLARE(KxDbTextStyleTableRecord)
  KXDB_MEMBERS(KXDB_TEXT_STYLE_MEMBERS)

 public:
  // Bits for flagBits, so both together are 6 and the default 0 is neither. Vertical writing has a
  // member of its own, isVertical.
  enum FlagBits { kBackwards = 2, kUpsideDown = 4 };
};

// Adds no members to the base table; only recordClass() sets it apart.
class KxDbTextStyleTable : public KxDbSymbolTable {
  KXRX_DECLARE(KxDbTextStyleTable)

 public:
  const KxRxClass* recordClass() const override;
};

// The style as it is drawn with.
Kstx::ErrorStatus giFromDbTextStyle(KxGiTextStyle& style, KxDbObjectId recordId);

class KxDbDatabase;

// Whether the style's font or big font has the character.
bool kxdbHasCharacter(KxDbDatabase* database, const KxGiTextStyle& style, wchar_t character);
