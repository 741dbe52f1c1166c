#pragma once

#include <optional>

#include "kxdb/value.h"
#include "platform/strings/regional_numbers.h"

// A number of its own, as it stands in a cell.
constexpr const wchar_t* kPlainNumber = L"%lu2%pr8%zs8";

// They stand between thousands, and a point or a comma beside them before decimals: 1'234.50 and 1'234,50. No
// length in feet has three digits for its inches.
bool hasApostrophes(std::wstring_view text);
// The first point or comma of a number; that of "Fr." is none.
std::size_t findNumberSign(std::wstring_view text, std::size_t from = 0);
// 1.234,50 as 1,234.50, and the other way round.
std::wstring withOtherSigns(std::wstring_view text);

// However it is written; the text itself when it is none.
KxValue shownAsNumber(const KxString& text);
// The same by somebody who writes 1.234,50, say. Where it can't be that, it is read as above.
KxValue shownAsNumber(const KxString& text, const text::NumberSigns& signs);
std::optional<double> numberIn(const KxString& text, const text::NumberSigns& signs = {});
// Only where it is written with these signs.
std::optional<double> numberWith(const text::NumberSigns& signs, const KxString& text);
// Those that a text is read with by somebody who has these.
text::NumberSigns signsReading(const KxString& text, const text::NumberSigns& signs);

bool areUnitsFeet();
// A length in feet and inches, which is a number where the drawing has such units.
std::optional<double> lengthInFeet(const KxString& text);
