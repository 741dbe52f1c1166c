#include "host/links/moved_columns.h"

#include <algorithm>

#include "kxdb/cell_names.h"
#include "strings/composed.h"
#include "strings/format.h"

namespace {

class ColumnSearch {
 public:
  ColumnSearch(const ListRows& before, const KxCellRange& shown, const SheetTexts& now, const RowMoves& moves,
               bool goesOnRight)
      : before_(before),
        shown_(shown),
        now_(now),
        moves_(moves),
        goesOnRight_(goesOnRight),
        lastNow_(lastColumnNow()) {}

  std::wstring run() const {
    for (int column = shown_.leftColumn; column <= shown_.rightColumn; ++column) {
      const auto row = tellingRow(column);
      const auto other = row ? placeNow(*row, column) : std::nullopt;
      if (other && !isByChance(column, *other))
        return text::format(L"%s has gone from column %s to %s.", textBefore(*row, column),
                            columnLetters(column), columnLetters(*other));
      if (row && lastNow_ < column)
        return text::format(L"%s has gone with column %s.", textBefore(*row, column), columnLetters(column));
    }
    return {};
  }

 private:
  int rows() const { return static_cast<int>(before_.size()); }
  const std::wstring& textBefore(int row, int column) const {
    return before_[static_cast<std::size_t>(row)].texts[static_cast<std::size_t>(column - shown_.leftColumn)];
  }
  std::wstring textNow(int row, int column) const {
    return text::composed(textAt(now_, {shown_.topRow + moves_.to(row), column}));
  }

  // The row that a column is known by; none below a heading in words.
  std::optional<int> tellingRow(int column) const {
    const auto place = static_cast<std::size_t>(column - shown_.leftColumn);
    for (int row = 0; row < rows() && before_[static_cast<std::size_t>(row)].words[place].empty(); ++row)
      if (!textBefore(row, column).empty() && moves_.isFound(row)) return row;
    return std::nullopt;
  }

  // The other column that has got the number of this one.
  std::optional<int> placeNow(int row, int column) const {
    const std::wstring& number = textBefore(row, column);
    if (textNow(row, column) == number) return std::nullopt;
    const int rowNow = shown_.topRow + moves_.to(row);
    for (auto cell = now_.lower_bound({rowNow, 0}); cell != now_.end() && cell->first.first == rowNow;
         ++cell) {
      const int other = cell->first.second;
      const bool isShown = other >= shown_.leftColumn && other <= shown_.rightColumn;
      if ((!isShown || textBefore(row, other) != number) && text::composed(cell->second) == number)
        return other;
    }
    return std::nullopt;
  }

  // Two numbers of a part may change from 1,4 to 2,1. Where those of more other parts have stayed than gone
  // there, no column has moved, unless the list has more or fewer of them.
  bool isByChance(int column, int other) const {
    int balance = 0;  // also of the part itself, whose number has gone
    for (int row = 0; row < rows(); ++row) {
      const std::wstring& number = textBefore(row, column);
      if (number.empty() || number == L"0" || !moves_.isFound(row)) continue;
      balance += (textNow(row, column) == number) - (textNow(row, other) == number);
    }
    return balance >= 0 && (goesOnRight_ || lastColumnBefore() == lastNow_);
  }
  int lastColumnBefore() const {
    int last = shown_.rightColumn;
    const auto isEmpty = [&](const ListRow& row) {
      return row.texts[static_cast<std::size_t>(last - shown_.leftColumn)].empty();
    };
    while (last > shown_.leftColumn && std::all_of(before_.begin(), before_.end(), isEmpty)) --last;
    return last;
  }
  int lastColumnNow() const {
    int last = shown_.leftColumn;
    for (const auto& [place, text] : now_)
      if (place.first >= shown_.topRow && !text.empty()) last = std::max(last, place.second);
    return last;
  }

  const ListRows& before_;
  const KxCellRange& shown_;
  const SheetTexts& now_;
  const RowMoves& moves_;
  const bool goesOnRight_;
  const int lastNow_;  // of the list's columns
};

}  // namespace

std::wstring movedColumn(const ListRows& before, const KxCellRange& shown, const SheetTexts& now,
                         const RowMoves& moves, bool goesOnRight) {
  return ColumnSearch(before, shown, now, moves, goesOnRight).run();
}
