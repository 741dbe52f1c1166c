/*
 * Deals with a text list whose decimal and thousands signs have changed since the link last read
 * it. Each function sets the signs kept in the link against those of the list now: asWrittenNow
 * rewrites remembered texts in the present notation, so that they compare equal, and countedAnew
 * collects texts that now stand for another number. toldOf turns that collection into one sentence
 * for the user.
 */
#include "host/links/list_notation.h"

#include <cmath>

#include "host/kxdb/doubtful_numbers.h"
#include "host/kxdb/number_signs.h"
#include "host/kxdb/typed_numbers.h"
#include "host/links/comma_separated.h"
#include "kxdb/cell_names.h"
#include "strings/format.h"

namespace {

std::wstring shown(double number) {
  const KxValue value = withSigns(number, text::ownNumberSigns());
  return std::wstring(value.format(formatOr(kPlainNumber, value)).view());
}

// As 1.250 and 1,250 do when each is taken for the other.
bool areThousandsApart(double one, double other) {
  constexpr double kRounding = 1e-12;
  const auto isThousandfold = [](double large, double small) {
    // The tolerance grows with the number, as 1000 times a decimal fraction is rarely exact. 1.25
    // and 1250 pass, 1.25 and 1251 don't. The test for inequality below keeps out two zeros, which
    // would pass as well.
    return std::abs(large - small * 1000) <= std::abs(large) * kRounding;
  };
  return one != other && (isThousandfold(one, other) || isThousandfold(other, one));
}

}  // namespace

SheetTexts asWrittenNow(SheetTexts texts, const SheetTexts& now, const ListNumbers& writing,
                        const KxDbDataLink& link) {
  const text::NumberSigns then = numbersOf(link.lastFile()).signs(), present = writing.signs();
  std::map<double, std::wstring> written;  // of rows that have moved, too
  // emplace keeps the first text for a number, so of "1.5" and "1.50" the one in the earlier place
  // is used.
  for (const auto& [place, text] : now)
    if (const auto number = numberIn(text, present)) written.emplace(*number, text);
  for (auto& [place, text] : texts) {
    const auto number = numberIn(text, then);
    const std::wstring inPlace = textAt(now, place);
    if (!number || inPlace == text) continue;
    const auto found = written.find(*number);
    // The text in the same place comes first, and one from elsewhere only serves when that holds
    // another number. With a comma before and a point now, "1,5" becomes "1.5". A number that is
    // nowhere in the list keeps its old text.
    if (numberIn(inPlace, present) == number)
      text = inPlace;
    else if (found != written.end())
      text = found->second;
  }
  return texts;
}

// A list that was written anew may have any text of before for another number. There it's only the sign that
// can be wrong.
AllCountedAnew countedAnew(const SheetTexts& before, const LinkedSheet& now, const KxDbDataLink& link) {
  AllCountedAnew anew;
  // Without a new sign or a new separator the same text can't have come to mean something else.
  if (!now.writing.changedBy && !now.writing.isWrittenAnew) return anew;
  const text::NumberSigns earlier = numbersOf(link.lastFile()).signs(), signs = now.writing.signs();
  const bool isAnew = now.writing.isWrittenAnew;
  std::set<std::wstring_view> known;
  for (const auto& [place, text] : before) known.insert(text);
  for (const auto& [place, text] : now.texts) {
    // In a list written anew the old number comes from the old text in this place. Otherwise it is
    // the present text read with the earlier signs.
    const auto number = numberIn(isAnew ? textAt(before, place) : text, earlier),
               present = numberIn(text, signs);
    if (!number || !present) continue;
    // After a rewrite, 1.25 before and 1250 now is reported if the text is doubtful, while 1.25
    // and 7 is taken for an ordinary change. Otherwise the text must have been in the list before,
    // and any other number counts.
    if (isAnew ? isDoubtful(text) && areThousandsApart(*number, *present)
               : known.contains(text) && *number != *present)
      anew[place] = {text, *number, *present};
  }
  return anew;
}

// Needs at least one number, and changedBy unless the list was written anew; what countedAnew
// returns fulfils the second whenever it isn't empty. The map is ordered, so the cell named is the
// topmost, and of its row the leftmost.
std::wstring toldOf(const AllCountedAnew& numbers, const ListNumbers& writing) {
  const auto& [place, number] = *numbers.begin();
  const std::wstring cell = cellName(place.first, place.second);
  std::wstring told =
      writing.isWrittenAnew
          ? text::format(L"The list has another separator now: %s in %s would count as %s, not as %s",
                         number.text, cell, shown(number.now), shown(number.before))
          : text::format(L"Since %s stands in %s, %s in %s would count as %s", writing.changedBy->text,
                         cellName(writing.changedBy->row, writing.changedBy->column), number.text, cell,
                         shown(number.now));
  // The first number is named already, so three of them give "and 2 more".
  if (numbers.size() > 1) told += text::format(L", and %d more would change too", numbers.size() - 1);
  return told + L'.';
}
