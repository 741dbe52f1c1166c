#include "host/links/sheet_moves.h"

#include <algorithm>
#include <set>

#include "strings/characters.h"
#include "strings/composed.h"

bool hasLetter(const std::wstring& text) {
  constexpr wchar_t kLastOfAscii = 0x7F;
  return std::any_of(text.begin(), text.end(), [](wchar_t c) {
    return c > kLastOfAscii || (c >= L'a' && c <= L'z') || (c >= L'A' && c <= L'Z');
  });
}

namespace {

// Rows of texts, all of the same length. However accents are written, they are the same text.
using SheetRows = std::vector<std::vector<std::wstring>>;

SheetRows rowsOf(const SheetTexts& texts, const KxCellRange& first) {
  int lastRow = first.bottomRow, lastColumn = first.rightColumn;
  for (const auto& [place, text] : texts)
    if (!text.empty()) {
      lastRow = std::max(lastRow, place.first);
      lastColumn = std::max(lastColumn, place.second);
    }
  const auto countOf = [](int from, int to) { return static_cast<std::size_t>(std::max(0, to - from + 1)); };
  SheetRows rows(countOf(first.topRow, lastRow),
                 std::vector<std::wstring>(countOf(first.leftColumn, lastColumn)));
  for (const auto& [place, text] : texts)
    if (!text.empty() && place.first >= first.topRow && place.second >= first.leftColumn)
      rows[static_cast<std::size_t>(place.first - first.topRow)]
          [static_cast<std::size_t>(place.second - first.leftColumn)] = text::composed(text);
  return rows;
}

// The columns of the rows that were shown, wherever they are now; empty ones for those that are gone.
SheetRows inEarlierOrder(const SheetRows& now, const std::vector<LineMove>& columns) {
  SheetRows rows(now.size(), std::vector<std::wstring>(columns.size()));
  for (std::size_t row = 0; row < now.size(); ++row)
    for (std::size_t column = 0; column < columns.size(); ++column)
      if (const int to = columns[column].to; to >= 0)
        rows[row][column] = now[row][static_cast<std::size_t>(to)];
  return rows;
}

// The first number of a column that counts its rows below a heading, and the step; none for another column.
std::optional<std::pair<long, long>> countingIn(const SheetRows& rows, std::size_t column) {
  std::vector<long> numbers;
  for (std::size_t row = 1; row < rows.size(); ++row) {
    const std::wstring& text = rows[row][column];
    if (text.empty()) continue;
    wchar_t* end = nullptr;
    numbers.push_back(std::wcstol(text.c_str(), &end, 10));
    if (*end != 0) return std::nullopt;
  }
  if (numbers.size() < 2 || numbers[1] == numbers[0]) return std::nullopt;
  const long step = numbers[1] - numbers[0];
  for (std::size_t i = 2; i < numbers.size(); ++i)
    if (numbers[i] - numbers[i - 1] != step) return std::nullopt;
  return std::pair(numbers[0], step);
}

// Who puts a row in numbers the others anew. Sizes in equal steps begin with another one then.
bool isNumberedAnew(const SheetRows& before, const SheetRows& now, std::size_t column) {
  const auto counting = countingIn(before, column);
  return counting && counting == countingIn(now, column);
}

NamedLines namesIn(const SheetRows& rows, const std::vector<std::size_t>& columns) {
  NamedLines lines;
  for (const auto& row : rows) {
    lines.names.emplace_back();
    for (const std::size_t column : columns) lines.names.back().push_back(row[column]);
  }
  return lines;
}

std::size_t countOfKinds(const SheetRows& rows, const std::vector<std::size_t>& columns) {
  const NamedLines lines = namesIn(rows, columns);
  return std::set(lines.names.begin(), lines.names.end()).size();
}

// The columns that tell rows apart, words before numbers, since these change more often.
std::vector<std::size_t> namingColumns(const SheetRows& before, const SheetRows& now) {
  std::vector<std::size_t> words, numbers;
  for (std::size_t column = 0; column < before.front().size(); ++column) {
    int withLetters = 0;
    for (std::size_t row = before.size() > 1 ? 1 : 0; row < before.size(); ++row)
      if (const std::wstring& text = before[row][column]; !text.empty())
        withLetters += hasLetter(text) ? 1 : -1;
    (withLetters > 0 ? words : numbers).push_back(column);
  }
  words.insert(words.end(), numbers.begin(), numbers.end());
  std::vector<std::size_t> naming;
  std::pair<std::size_t, std::size_t> kinds{1, 1};
  for (const std::size_t column : words) {
    naming.push_back(column);
    const std::pair more{countOfKinds(before, naming), countOfKinds(now, naming)};
    if (more == kinds)
      naming.pop_back();
    else
      kinds = more;
  }
  return naming.empty() ? words : naming;
}

int countOfTexts(const std::vector<std::wstring>& row) {
  return static_cast<int>(row.size() - static_cast<std::size_t>(std::count(row.begin(), row.end(), L"")));
}

// How many rows have to leave their order.
int countOutOfOrder(const std::vector<LineMove>& moves, const SheetRows& before) {
  std::vector<int> lowest;  // ends of ascending rows of each length
  int all = 0;
  for (std::size_t i = 0; i < moves.size(); ++i) {
    if (moves[i].to < 0 || countOfTexts(before[i]) == 0) continue;
    ++all;
    const auto place = std::lower_bound(lowest.begin(), lowest.end(), moves[i].to);
    if (place == lowest.end())
      lowest.push_back(moves[i].to);
    else
      *place = moves[i].to;
  }
  return all - static_cast<int>(lowest.size());
}

// How many texts somebody has written anew, if the rows have moved so.
int changesWith(const std::vector<LineMove>& moves, const SheetRows& before, const SheetRows& now) {
  int changes = countOutOfOrder(moves, before) * (static_cast<int>(before.front().size()) + 1);
  std::vector<bool> isKnown(now.size());
  for (std::size_t i = 0; i < before.size(); ++i) {
    const int texts = countOfTexts(before[i]);
    if (texts == 0) continue;
    const auto to = static_cast<std::size_t>(moves[i].to);
    if (moves[i].to < 0 || to >= now.size()) {
      changes += texts;
      continue;
    }
    isKnown[to] = true;
    for (std::size_t k = 0; k < before[i].size(); ++k) changes += before[i][k] != now[to][k];
  }
  for (std::size_t i = 0; i < now.size(); ++i)
    if (!isKnown[i]) changes += countOfTexts(now[i]);
  return changes;
}

void dropColumn(SheetRows& rows, std::size_t column) {
  for (auto& row : rows) row.erase(row.begin() + static_cast<std::ptrdiff_t>(column));
}

std::vector<LineMove> movesOfRows(SheetRows before, SheetRows now, const std::vector<bool>& used) {
  for (std::size_t column = before.front().size(); column-- > 0;)
    if (before.front().size() > 1 && isNumberedAnew(before, now, column)) {
      dropColumn(before, column);
      dropColumn(now, column);
    }
  const std::vector<std::size_t> naming = namingColumns(before, now);
  const NamedLines earlier = namesIn(before, naming), present = namesIn(now, naming);
  std::vector<LineMove> moved = movesOf(earlier, present, used),
                        inPlace = movesInPlace(earlier, present, used);
  // Words of a row that stand elsewhere now have hardly come there by chance. Numbers may have, and so may
  // the only text of a row.
  const auto isNamedElsewhere = [&](std::size_t line) {
    const auto& names = earlier.names[line];
    return moved[line].isSure && moved[line].to >= 0 && moved[line].to != static_cast<int>(line) &&
           countOfTexts(before[line]) > 1 && std::any_of(names.begin(), names.end(), hasLetter);
  };
  for (std::size_t line = 0; line < moved.size(); ++line)
    if (isNamedElsewhere(line)) return moved;
  return changesWith(inPlace, before, now) <= changesWith(moved, before, now) ? inPlace : moved;
}

NamedLines headingsOf(const SheetRows& rows) {
  NamedLines lines;
  for (const std::wstring& heading : rows.front()) lines.names.push_back({heading});
  return lines;
}

std::vector<LineMove> inPlace(std::size_t count) {
  std::vector<LineMove> moves(count);
  for (std::size_t i = 0; i < count; ++i) moves[i].to = static_cast<int>(i);
  return moves;
}

}  // namespace

bool areInPlace(const std::vector<LineMove>& moves) {
  for (std::size_t i = 0; i < moves.size(); ++i)
    if (moves[i].to != static_cast<int>(i)) return false;
  return true;
}

namespace {

SheetMoves::Place lastFilled(const SheetRows& rows, const SheetMoves::Used& shown) {
  SheetMoves::Place last{-1, -1};
  for (std::size_t row = 0; row < std::min(rows.size(), shown.rows.size()); ++row)
    for (std::size_t column = 0; column < std::min(rows[row].size(), shown.columns.size()); ++column)
      if (!rows[row][column].empty())
        last = {static_cast<int>(row), std::max(last.second, static_cast<int>(column))};
  return last;
}

}  // namespace

SheetMoves::SheetMoves(const SheetTexts& before, const SheetTexts& now, const KxCellRange& shown,
                       const Used& used)
    : shown_(shown) {
  SheetRows earlier = rowsOf(before, shown), present = rowsOf(now, shown);
  earlier.resize(used.rows.size());
  for (auto& row : earlier) row.resize(used.columns.size());
  if (earlier.empty() || earlier.front().empty()) return;
  filledBefore_ = lastFilled(earlier, used);
  filledNow_ = lastFilled(present, used);
  // Texts and their number that are the same, with the columns where they are in one case.
  const auto countOfSame = [&](const std::vector<LineMove>& rows, const SheetRows& texts,
                               std::size_t column) {
    std::pair<int, int> sameAndOther;
    for (std::size_t i = 0; i < rows.size(); ++i) {
      const std::wstring& text = earlier[i][column];
      if (text.empty() || rows[i].to < 0 || static_cast<std::size_t>(rows[i].to) >= texts.size()) continue;
      const bool isSame = texts[static_cast<std::size_t>(rows[i].to)][column] == text;
      ++(isSame ? sameAndOther.first : sameAndOther.second);
    }
    return sameAndOther;
  };
  const auto countOfAllSame = [&](const std::vector<LineMove>& rows, const SheetRows& texts) {
    int all = 0;
    for (std::size_t column = 0; column < used.columns.size(); ++column)
      all += countOfSame(rows, texts, column).first;
    return all;
  };
  columns_ = inPlace(used.columns.size());
  SheetRows texts = inEarlierOrder(present, columns_);
  rows_ = movesOfRows(earlier, texts, used.rows);
  std::vector<LineMove> byHeadings = movesOf(headingsOf(earlier), headingsOf(present), used.columns);
  if (!areInPlace(byHeadings)) {
    SheetRows moved = inEarlierOrder(present, byHeadings);
    std::vector<LineMove> rows = movesOfRows(earlier, moved, used.rows);
    if (countOfAllSame(rows, moved) <= countOfAllSame(rows_, texts)) return;
    texts = std::move(moved);
    rows_ = std::move(rows);
  }
  columns_ = std::move(byHeadings);
  // A column may get another heading, and a list needn't have any.
  for (std::size_t column = 0; column < columns_.size(); ++column) {
    const auto [same, others] = countOfSame(rows_, texts, column);
    if (!hasLetter(earlier.front()[column]) || (same > 0 && same >= others)) columns_[column].isSure = true;
  }
}

void SheetMoves::stay() {
  for (std::vector<LineMove>* moves : {&rows_, &columns_})
    for (std::size_t i = 0; i < moves->size(); ++i) {
      const int line = static_cast<int>(i);
      LineMove& move = (*moves)[i];
      move = {line, move.isSure && move.to == line};
    }
}

bool SheetMoves::areFilledMoved() const {
  const auto haveMoved = [](const std::vector<LineMove>& moves, int last) {
    return !areInPlace({moves.begin(), moves.begin() + (moves.empty() ? 0 : last + 1)});
  };
  return haveMoved(rows_, filledBefore_.first) || haveMoved(columns_, filledBefore_.second);
}

std::optional<SheetMoves::Place> SheetMoves::to(const Place& before) const {
  const auto moved = [](const std::vector<LineMove>& moves, int line, int first) -> std::optional<int> {
    const auto place = static_cast<std::size_t>(line - first);
    if (line < first || place >= moves.size()) return line;
    const int to = moves[place].to;
    return to < 0 || static_cast<std::size_t>(to) >= moves.size() ? std::nullopt : std::optional(first + to);
  };
  const auto row = moved(rows_, before.first, shown_.topRow),
             column = moved(columns_, before.second, shown_.leftColumn);
  return row && column ? std::optional(Place(*row, *column)) : std::nullopt;
}

bool SheetMoves::isSureOf(const Place& now) const {
  const auto isSure = [](const std::vector<LineMove>& moves, int to) {
    return std::none_of(moves.begin(), moves.end(),
                        [&](const LineMove& move) { return move.to == to && !move.isSure; });
  };
  return isSure(rows_, now.first - shown_.topRow) && isSure(columns_, now.second - shown_.leftColumn);
}

SheetTexts SheetMoves::moved(const SheetTexts& texts) const {
  SheetTexts moved;
  for (const auto& [place, text] : texts)
    if (const auto now = to(place)) moved[*now] = text;
  return moved;
}
