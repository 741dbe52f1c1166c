/*
 * Turns the texts of a sheet, which are kept by cell, into rows of equal width that can be
 * compared and named. A row has its composed texts and, apart from them, those that are words.
 * Names for sentences come from the words first, and from all texts where the words don't tell two
 * rows apart.
 */
#include "host/links/list_rows.h"

#include <algorithm>

#include "host/kxdb/typed_numbers.h"
#include "strings/characters.h"
#include "strings/composed.h"

namespace {

// Whichever sign the list has before its decimals.
bool isWord(const std::wstring& text) {
  const bool hasLetter = std::any_of(text.begin(), text.end(),
                                     [](wchar_t c) { return text::isLetterOrDigit(c) && !text::isDigit(c); });
  // A text with letters is still no word if it counts as a number in either of the notations tried
  // here.
  return hasLetter && !numberIn(text) && !numberWith(text::signsWithDecimal(L','), text);
}

bool areAllEmpty(const std::vector<std::wstring>& texts) {
  return std::all_of(texts.begin(), texts.end(), [](const std::wstring& text) { return text.empty(); });
}

std::wstring joined(const std::vector<std::wstring>& texts, int most) {
  std::wstring name;
  // Empty texts don't use up the count: with 2, the texts "", "Bolt", "", "M8", "steel" give "Bolt
  // M8".
  for (const std::wstring& text : texts)
    if (!text.empty() && most-- > 0) name += (name.empty() ? L"" : L" ") + text;
  return name;
}

}  // namespace

bool ListRow::isFilled() const { return !areAllEmpty(texts); }
bool ListRow::hasWords() const { return !areAllEmpty(words); }

ListRows listRows(const SheetTexts& texts, const std::set<std::pair<int, int>>& numbers,
                  const KxCellRange& cells) {
  const auto columns = static_cast<std::size_t>(std::max(0, cells.rightColumn - cells.leftColumn + 1));
  const ListRow empty{std::vector<std::wstring>(columns), std::vector<std::wstring>(columns)};
  ListRows rows(static_cast<std::size_t>(std::max(0, cells.bottomRow - cells.topRow + 1)), empty);
  // The order of the map allows a start at the top row. The loop has no last row, since what is
  // below the range is wanted too.
  for (auto cell = texts.lower_bound({cells.topRow, 0}); cell != texts.end(); ++cell) {
    const auto& [row, column] = cell->first;
    if (column < cells.leftColumn || column > cells.rightColumn || cell->second.empty()) continue;
    const auto line = static_cast<std::size_t>(row - cells.topRow),
               place = static_cast<std::size_t>(column - cells.leftColumn);
    if (rows.size() <= line) rows.resize(line + 1, empty);
    rows[line].texts[place] = text::composed(cell->second);
    if (!numbers.contains(cell->first) && isWord(cell->second))
      rows[line].words[place] = rows[line].texts[place];
  }
  return rows;
}

std::wstring nameOf(const ListRow& row, const ListRow& other) {
  constexpr int kShown = 2, kAll = 100;
  if (!row.isFilled()) return L"an empty row";
  const std::wstring name = joined(row.hasWords() ? row.words : row.texts, kShown);
  return name == joined(other.hasWords() ? other.words : other.texts, kShown) ? joined(row.texts, kAll)
                                                                              : name;
}
