/*
 * Finds numbers that read differently with a point and with a comma as the decimal sign, and tells
 * in a sentence for each sign how it was taken.
 */
#include "host/kxdb/doubtful_numbers.h"

#include "host/kxdb/fields/named_cells.h"
#include "host/kxdb/typed_numbers.h"
#include "strings/format.h"

bool isDoubtful(const KxString& text) {
  if (text.view().find_first_of(L".,") == std::wstring_view::npos) return false;
  const auto withPoints = numberWith(text::signsWithDecimal(L'.'), text),
             withCommas = numberWith(text::signsWithDecimal(L','), text);
  return withPoints && withCommas && *withPoints != *withCommas;
}

std::wstring signsInDoubt(const std::map<std::pair<int, int>, std::wstring>& texts, wchar_t decimal) {
  std::map<wchar_t, CellPlaces> places;
  // A text with a comma is listed under the comma, whatever else it holds. With a decimal point,
  // 1,250 is told as between thousands and 1.250 as before decimals.
  for (const auto& [place, text] : texts)
    if (isDoubtful(text)) places[text.find(L',') == text.npos ? L'.' : L','].insert(place);
  std::wstring told;
  for (const auto& [sign, cells] : places)
    told += text::format(L"%sThe %s stands %s in %s.", told.empty() ? L"" : L" ",
                         sign == L',' ? L"comma" : L"point",
                         sign == decimal ? L"before decimals" : L"between thousands", fewNames(cells));
  return told;
}
