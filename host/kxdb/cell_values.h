#pragma once

#include <string>
#include <string_view>

#include "kxdb/value.h"
#include "platform/strings/regional_numbers.h"

// Contents taken apart: the format codes around the whole, and what they stand around.
struct WholeLook {
  explicit WholeLook(const KxString& contents);

  // The same look for something else.
  KxString around(std::wstring_view other) const { return before + std::wstring(other) + after; }

  std::wstring before, inside, after;
};

// Stands in the look of a number for that itself, in its format.
constexpr std::wstring_view kNumberInLook = L"<>";

// As contents read without their codes.
KxString withoutCodes(const KxString& contents);

// What contents are to the cell that gets them: a number, whose look says how it was written, or a text.
// What reads like a plain number is meant as a text unless somebody has typed it.
KxValue cellValue(const KxString& contents, bool isTyped, const text::NumberSigns& signs = {});

// Contents as somebody with these signs types them into a cell of a type.
KxValue typedValue(const KxString& contents, int dataType, int unitType, const text::NumberSigns& signs);

// A number that shows itself as the contents; formulas take it with all its digits.
KxValue numberWithLook(KxValue number, const KxString& contents);

// How a table reads a text: any other parse option means that its user has typed it here.
constexpr int kNoParsing = 0, kParseWithPoints = 8;

// What the value of a cell becomes that gets another type. It goes on counting as the same number; as a text
// it is what the cell has shown, and a text is read as if it were typed now.
KxValue asCellType(const KxValue& value, const KxString& shown, int dataType, int unitType);

// Contents that show a number as its look says, where that itself reads so.
KxString inLookOf(const KxValue& number, const KxString& text);
