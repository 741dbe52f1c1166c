#pragma once

#include <optional>
#include <string>
#include <vector>

#include "kxdb/value.h"
#include "platform/spreadsheets/list_numbers.h"
#include "platform/strings/regional_numbers.h"

class KxDbTable;

// Which sign stands before the decimals of a cell's number. A value keeps that with itself: its text, or its
// format, says so in any session.

// Shows a number with commas before its decimals, as its usual format does otherwise.
constexpr const wchar_t* kDecimalCommas = L"%ds44";
// Of a number such as 1.1 or 24.12 whose writer has commas before decimals.
constexpr const wchar_t* kPointInDoubt = L"%ds46";

// The value's own format, or else the usual one with the value's signs.
KxString formatOr(const KxString& usual, const KxValue& value);

// A number goes on with these signs.
KxValue withSigns(KxValue number, const text::NumberSigns& signs, bool isPointInDoubt = false);

// None where nothing tells, as in 12.
std::optional<text::NumberSigns> signsOf(const KxValue& number);

// Those of several numbers, such as the cells of a sum.
class CommonSigns {
 public:
  void add(const KxValue& number);
  // Of the first cells.
  void add(const KxDbTable& table);
  bool areKnown() const { return commas_ + points_ > 0; }
  text::NumberSigns signs() const { return text::signsWithDecimal(commas_ > points_ ? L',' : L'.'); }

 private:
  int commas_ = 0, points_ = 0;
};

struct TypedSigns {
  text::NumberSigns signs;
  bool isPointInDoubt = false;  // it may stand for an item or a day
};

// How a number is meant that somebody types into a cell: as the one that it replaces where both have the same
// sign, else as he writes, else as the cell or its list does.
TypedSigns signsOfTyped(const KxDbTable& table, int row, int column, int content, const KxString& text);

// What a cell shows, for the column of a list: who reads it there gets the cell's number. What may be no
// number stays letter for letter.
std::wstring textForList(const KxDbTable& table, int row, int column, const ListColumn& list);

// What all cells show, for a new list in the session's way.
std::vector<std::vector<std::wstring>> textsForNewList(const KxDbTable& table);
