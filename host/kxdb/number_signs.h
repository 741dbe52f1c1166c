#pragma once

#include <optional>
#include <string>

#include "kxdb/value.h"
#include "platform/strings/regional_numbers.h"

class KxDbTable;

// Which signs a number shows itself with.

// Shows one with a comma before its decimals, as its usual format does otherwise.
constexpr const wchar_t* kDecimalCommas = L"%ds44";

// The value's own format, or else the usual one with the value's signs.
KxString formatOr(const KxString& usual, const KxValue& value);

// A number without a text or a format of its own shows itself with these signs.
KxValue withSigns(KxValue number, const text::NumberSigns& signs);

// A text that was a number until its cell became one for texts is read with the same signs again, whoever
// makes it a number. All others are read as the user of this session writes.
KxValue textWithSigns(const KxString& text, const std::optional<text::NumberSigns>& signs);
text::NumberSigns signsOfText(const KxValue& text);

// Those with which a text shows all of the number; none where it has no sign, or a unit.
std::optional<text::NumberSigns> signsShowing(const KxString& text, double number);

// Whether a spreadsheet may show the number so: rounded, with a unit beside it, and with either signs.
bool showsNumber(std::wstring_view text, double number);

std::wstring numberForList(double number, const text::NumberSigns& list);
// What a cell shows, as a list with these signs writes it: who reads it there gets the cell's number.
std::wstring textForList(const KxDbTable& table, int row, int column, const text::NumberSigns& list);
