/*
 * Finds for each row that a list had a place among as many places now, no two rows getting the
 * same one. RowSearch goes from sure signs to mere guesses: equal tops, unique words, typed words,
 * numbers, and at last whatever place is free. What one step has placed, later steps leave alone,
 * so their order decides. RowMoves keeps the places, which of them were really found, and whether
 * the list has changed at all.
 */
#include "host/links/row_moves.h"

#include <algorithm>
#include <map>

namespace {

using Texts = std::vector<std::wstring>;

// Positions are numbered anew when a row comes between them.
bool isCounting(const ListRows& rows, std::size_t column) {
  // "Pos", "1", "2", "", "3" is counting: the heading and the gap are passed over. "1", "3" is
  // not, as 2 was due, and neither is a column without a 1.
  int next = 1;
  for (std::size_t row = 0; row < rows.size(); ++row) {
    const std::wstring& text = rows[row].texts[column];
    if (text == std::to_wstring(next))
      ++next;
    else if (!text.empty() && row > 0)  // the first may be a heading
      return false;
  }
  return next > 1;
}

class RowSearch {
 public:
  RowSearch(const ListRows& before, const ListRows& now)
      : places(before.size(), kNone),
        isFound(before.size()),
        before_(before),
        now_(now),
        isTaken_(before.size()) {}

  // Each step sees only rows still open and places not yet taken. Moving a weaker step forward
  // would let it take places that a surer one needs.
  void run(const std::vector<bool>& isUsed) {
    findUnchangedAtTop();
    findAlike([](const ListRow& row) { return row.words; });
    findAlike([this](const ListRow& row) { return withoutCounting(row); });
    findTyped();
    findNumeric();
    makeRoom(isUsed);
    placeOthers(isUsed);
  }

  std::vector<int> places;
  std::vector<bool> isFound;

 private:
  static constexpr int kNone = -1;

  bool isOpen(std::size_t row) const { return places[row] == kNone; }
  bool isEmptyNow(std::size_t place) const { return place >= now_.size() || !now_[place].isFilled(); }
  // The place must be below the number of rows before, which is the size of isTaken_, even if the
  // list is longer now.
  void place(std::size_t row, std::size_t to, bool isSure) {
    places[row] = static_cast<int>(to);
    isFound[row] = isSure;
    isTaken_[to] = true;
  }
  // The first place of those that are left.
  template <typename Fits>
  void placeFirst(std::size_t row, bool isSure, Fits fits) {
    // If nothing fits, the row stays open for a later step.
    for (std::size_t to = 0; to < isTaken_.size(); ++to)
      if (!isTaken_[to] && fits(to)) {
        place(row, to, isSure);
        return;
      }
  }

  void findUnchangedAtTop() {
    for (std::size_t i = 0; i < std::min(before_.size(), now_.size()); ++i) {
      // The first difference ends the step, since equal rows farther down may have come there by
      // chance.
      if (before_[i].texts != now_[i].texts) return;
      if (before_[i].isFilled()) place(i, i, true);
    }
  }

  template <typename KeyOf>
  void findAlike(KeyOf keyOf) {
    // For each key, the rows before and the rows now that have it.
    std::map<Texts, std::pair<std::vector<std::size_t>, std::vector<std::size_t>>> alike;
    for (std::size_t i = 0; i < before_.size(); ++i)
      if (before_[i].isFilled()) alike[keyOf(before_[i])].first.push_back(i);
    for (std::size_t i = 0; i < now_.size(); ++i)
      if (now_[i].isFilled()) alike[keyOf(now_[i])].second.push_back(i);
    for (const auto& [texts, rows] : alike) {
      const auto& [earlier, present] = rows;
      // A key counts only if one row has it on either side. Rows already placed are included, so a
      // copy of one of them stays in doubt. Rows without words share a key of empty words, so a
      // single one, such as a total, is paired too.
      if (earlier.size() != 1 || present.size() != 1 || !isOpen(earlier[0])) continue;
      if (present[0] < isTaken_.size() && !isTaken_[present[0]]) place(earlier[0], present[0], true);
    }
  }

  Texts withoutCounting(const ListRow& row) {
    // Worked out once, at the first call. A column has to count both before and now.
    if (counting_.empty())
      for (std::size_t column = 0; column < row.texts.size(); ++column)
        counting_.push_back(isCounting(before_, column) && isCounting(now_, column));
    Texts texts = row.texts;
    // When a row comes in above, "3", "Nut" turns into "4", "Nut"; without the position both have
    // the same key.
    for (std::size_t column = 0; column < texts.size(); ++column)
      if (counting_[column]) texts[column].clear();
    return texts;
  }

  // What a user has typed into the table may have come into the file in another way.
  void findTyped() {
    for (std::size_t i = 0; i < before_.size(); ++i)
      if (isOpen(i) && !before_[i].typed.empty())
        placeFirst(i, true,
                   [&](std::size_t to) { return to < now_.size() && now_[to].words == before_[i].typed; });
  }

  // A list of mere numbers has those of its articles to know its rows by: the first that each has for itself.
  // Without such ones there are only their places, as long as none comes or goes.
  void findNumeric() {
    const auto [earlier, present] = ownNumbers();
    for (const auto& [number, row] : earlier)
      if (const auto found = present.find(number); found != present.end()) place(row, found->second, true);
    // Comes after the pairing by number, because it gives up as soon as a placed row has moved.
    findNumbersInPlace();
  }

  using RowsByNumber = std::map<std::wstring, std::size_t>;
  // Those of the rows that are left, before and now, from the first column that tells all from each other.
  std::pair<RowsByNumber, RowsByNumber> ownNumbers() {
    for (std::size_t column = 0; !before_.empty() && column < before_[0].texts.size(); ++column) {
      // The column has to tell apart all rows of numbers, even those already placed; these are
      // taken out only afterwards.
      RowsByNumber earlier = numbersOf(before_, column), present = numbersOf(now_, column);
      if (earlier.empty() || present.empty()) continue;
      std::erase_if(earlier, [this](const auto& number) { return !isOpen(number.second); });
      std::erase_if(present, [this](const auto& number) {
        return number.second >= isTaken_.size() || isTaken_[number.second];
      });
      return {std::move(earlier), std::move(present)};
    }
    return {};
  }
  // Empty where two rows have the same number, or one has none that isn't a total below them.
  RowsByNumber numbersOf(const ListRows& rows, std::size_t column) {
    RowsByNumber numbers;
    bool isTotal = false;
    for (std::size_t row = 0; row < rows.size(); ++row) {
      if (!isNumeric(rows[row])) continue;
      // Only the last row of numbers may lack one: 4711, 4712, "" gives two numbers, but 4711, "",
      // 4712 gives none. Positions are cleared beforehand, so a column of them doesn't serve.
      if (isTotal) return {};
      const std::wstring number = withoutCounting(rows[row])[column];
      isTotal = number.empty();
      if (!isTotal && !numbers.emplace(number, row).second) return {};
    }
    return numbers;
  }

  static bool isNumeric(const ListRow& row) { return row.isFilled() && !row.hasWords(); }

  void findNumbersInPlace() {
    const auto room = static_cast<std::ptrdiff_t>(std::min(before_.size(), now_.size()));
    const auto countOf = [&](const ListRows& rows, std::ptrdiff_t count) {
      return std::count_if(rows.begin(), rows.begin() + count, isNumeric);
    };
    // If a row of numbers has come or gone, the same place no longer means the same row.
    if (countOf(before_, static_cast<std::ptrdiff_t>(before_.size())) != countOf(now_, room)) return;
    for (std::size_t i = 0; i < before_.size(); ++i)
      if (!isOpen(i) && places[i] != static_cast<int>(i)) return;
    for (std::size_t i = 0; i < static_cast<std::size_t>(room); ++i)
      if (isOpen(i) && !isTaken_[i] && isNumeric(before_[i]) && isNumeric(now_[i])) place(i, i, true);
  }

  template <typename Place>
  void forEachOpen(bool areFilled, Place find) {
    for (std::size_t i = 0; i < before_.size(); ++i)
      if (isOpen(i) && before_[i].isFilled() == areFilled) find(i);
  }
  void placeWhereItWas(std::size_t row, bool isSure) {
    if (!isTaken_[row]) place(row, row, isSure);
  }

  // What the table has in or beside an empty row stays there, or goes below the parts that come.
  void makeRoom(const std::vector<bool>& isUsed) {
    // Two passes, so that no row going down takes a place where another can stay. If rows 3 and 5
    // were empty and used, and 3 and 4 are filled now, 5 stays and 3 goes below it.
    forEachOpen(false, [&](std::size_t row) {
      if (isUsed[row] && isEmptyNow(row)) placeWhereItWas(row, true);
    });
    forEachOpen(false, [&](std::size_t row) {
      if (isUsed[row]) placeFirst(row, true, [&](std::size_t to) { return to > row && isEmptyNow(to); });
    });
  }

  void placeOthers(const std::vector<bool>& isUsed) {
    const auto any = [](std::size_t) { return true; };
    // From here on places are guesses, so isFound stays false and texts typed into such rows
    // aren't carried over as changes. Rows with the same words come first, in their order.
    forEachOpen(true, [&](std::size_t row) {
      placeFirst(row, false,
                 [&](std::size_t to) { return !isEmptyNow(to) && now_[to].words == before_[row].words; });
    });
    forEachOpen(false, [&](std::size_t row) {
      if (isUsed[row]) placeWhereItWas(row, false);
    });
    // Filled rows choose before the empty ones, and used empty rows before unused. As there are as
    // many places as rows, none is left open at the end.
    forEachOpen(true, [&](std::size_t row) { placeFirst(row, false, any); });
    forEachOpen(false, [&](std::size_t row) {
      if (isUsed[row]) placeFirst(row, false, any);
    });
    forEachOpen(false, [&](std::size_t row) { placeWhereItWas(row, false); });
    forEachOpen(false, [&](std::size_t row) { placeFirst(row, false, any); });
  }

  const ListRows &before_, &now_;
  std::vector<bool> isTaken_, counting_;
};

}  // namespace

RowMoves::RowMoves(const ListRows& before, const ListRows& now, const std::vector<bool>& isUsed) {
  RowSearch search(before, now);
  search.run(isUsed);
  places_ = std::move(search.places);
  isFound_ = std::move(search.isFound);
  for (std::size_t i = 0; i < before.size(); ++i) {
    // A row counts as changed if it was filled and is empty now, or the other way round, or if it
    // is filled now but wasn't surely found in its place. Rows that stayed empty don't count.
    const bool isThere = i < now.size() && now[i].isFilled(),
               hasStayed = isFound_[i] && places_[i] == static_cast<int>(i);
    haveChanged_ = haveChanged_ || before[i].isFilled() != isThere || (isThere && !hasStayed);
  }
}

bool RowMoves::areInPlace() const {
  for (std::size_t i = 0; i < places_.size(); ++i)
    if (places_[i] != static_cast<int>(i)) return false;
  return true;
}

void RowMoves::stay() {
  for (std::size_t i = 0; i < places_.size(); ++i) {
    // This has to be asked before the place is overwritten. A row that was found elsewhere counts
    // as not found from now on, because its old place holds another row in the file.
    isFound_[i] = isFound_[i] && places_[i] == static_cast<int>(i);
    places_[i] = static_cast<int>(i);
  }
}
