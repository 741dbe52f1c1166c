/*
 * Finds out where the rows of a table stood when keep was last called. Cells are compared by the
 * identity of their kept parts, not by content: a part found again tells how far its rows have
 * moved, and a row counts as the same only if its parts agree on that, then and now, and its line
 * is equal. After that, rows whose merged blocks have changed are taken out. Before the first keep
 * basis_ is empty and equals nothing, so find returns before it touches cells_.
 */
#include "host/kxdb/entities/earlier_rows.h"

#include <algorithm>
#include <map>
#include <set>
#include <tuple>

#include "host/kxdb/entities/kept_cells.h"

namespace {

// How far down the cells of each row have come since earlier; none where they have changed.
class Shifts {
 public:
  explicit Shifts(int rows) : shifts_(static_cast<std::size_t>(rows)) {}

  void note(const KeptCellPart& part, std::optional<int> shift) {
    for (int row = part.firstRow; row <= part.lastRow; ++row) {
      Shift& known = shifts_[static_cast<std::size_t>(row)];
      // Checked against the shift noted so far, so this comes before that is overwritten. Parts
      // that moved by 2 and by 3 make their common row a changed one, and it stays so.
      known.isSame = known.isSame && shift && (!known.shift || known.shift == shift);
      known.shift = shift;
    }
  }
  // Rows without cells go along with any.
  bool allows(int row, int shift) const {
    if (row < 0 || static_cast<std::size_t>(row) >= shifts_.size()) return false;
    const Shift& known = shifts_[static_cast<std::size_t>(row)];
    return known.isSame && (!known.shift || *known.shift == shift);
  }
  std::optional<int> of(int row) const { return shifts_[static_cast<std::size_t>(row)].shift; }

 private:
  struct Shift {
    std::optional<int> shift;
    bool isSame = true;
  };
  std::vector<Shift> shifts_;
};

}  // namespace

EarlierRows::Basis::Basis(const KxDbTable& table)
    : columns(table.columns()),
      style(table.tableStyle()),
      direction(table.direction()),
      normal(table.normal()),
      flow(table.flowDirection()),
      scale(table.styleScale()) {}

std::vector<int> EarlierRows::find(const KxDbTable& table) const {
  std::vector<int> earlier(static_cast<std::size_t>(table.numRows()), kNone);
  if (!isLaidOutLike(table)) return earlier;
  findSameRows(table, earlier);
  leaveChangedBlocks(table, earlier);
  return earlier;
}

void EarlierRows::keep(const KxDbTable& table) {
  basis_ = Basis(table);
  lines_ = table.rows();
  merges_ = table.merges();
  cells_ = table.cells().kept();
}

// With their cells.
void EarlierRows::findSameRows(const KxDbTable& table, std::vector<int>& earlier) const {
  const int count = table.numRows();
  Shifts shifts(count), earlierShifts(lines_.length());
  std::map<const void*, const KeptCellPart*> before;
  // Addresses serve as keys; cells_ keeps the earlier parts alive, so a new part can't have come
  // to lie at the address of an old one.
  const auto keyOf = [](const KeptCellPart& part) {
    return part.record() ? static_cast<const void*>(part.record()) : &part;
  };
  // Of several earlier parts with one key the first is kept for matching, and the rows of the
  // others count as changed.
  for (const auto& part : static_cast<const KeptCells&>(*cells_).parts)
    if (!before.emplace(keyOf(*part), part.get()).second) earlierShifts.note(*part, std::nullopt);
  const auto cells = table.cells().kept();
  for (const auto& part : static_cast<const KeptCells&>(*cells).parts) {
    const auto found = before.find(keyOf(*part));
    if (found == before.end()) {
      shifts.note(*part, std::nullopt);
      continue;
    }
    const int shift = part->firstRow - found->second->firstRow;
    shifts.note(*part, shift);
    // Noted on the earlier side too, since a row that has lost a part looks sound from its new
    // side. If one part of row 4 moves to row 6 and another is gone, row 6 sees just a shift of 2,
    // while row 4 is marked as changed.
    earlierShifts.note(*found->second, shift);
    // An earlier part is matched once; a second new part with its key counts as changed.
    before.erase(found);
  }
  for (const auto& [key, part] : before) earlierShifts.note(*part, std::nullopt);
  for (int row = 0; row < count; ++row) {
    // A row without cells is compared with the one of the same number.
    const int shift = shifts.of(row).value_or(0), from = row - shift;
    // The check of the earlier row also rejects numbers outside the table, and so must come before
    // lines_ is read.
    if (shifts.allows(row, shift) && earlierShifts.allows(from, shift) && lines_[from] == table.rows()[row])
      earlier[static_cast<std::size_t>(row)] = from;
  }
}

// What a merged block shows hangs on all its rows.
void EarlierRows::leaveChangedBlocks(const KxDbTable& table, std::vector<int>& earlier) const {
  const auto isBefore = [](const KxCellRange& a, const KxCellRange& b) {
    return std::tie(a.topRow, a.leftColumn, a.bottomRow, a.rightColumn) <
           std::tie(b.topRow, b.leftColumn, b.bottomRow, b.rightColumn);
  };
  // Begins with all earlier blocks; those found again are erased, and the rest have been dissolved
  // or altered.
  std::set<KxCellRange, decltype(isBefore)> gone(merges_.begin(), merges_.end(), isBefore);
  const auto place = [&](int row) -> int& { return earlier[static_cast<std::size_t>(row)]; };
  for (const KxCellRange& block : table.merges()) {
    const int top = place(block.topRow);
    bool isSame = top != kNone;
    for (int row = block.topRow; row <= block.bottomRow; ++row)
      isSame = isSame && place(row) == top + row - block.topRow;
    // A block now in rows 4 to 6 whose top came from row 2 must have been a block in rows 2 to 4
    // with the same columns.
    isSame = isSame &&
             gone.erase({top, block.leftColumn, top + block.bottomRow - block.topRow, block.rightColumn});
    for (int row = block.topRow; !isSame && row <= block.bottomRow; ++row) place(row) = kNone;
  }
  std::vector<bool> isLeft(static_cast<std::size_t>(lines_.length()), false);
  for (const KxCellRange& block : gone)
    for (int row = block.topRow; row <= block.bottomRow; ++row) isLeft[static_cast<std::size_t>(row)] = true;
  for (int& row : earlier)
    if (row != kNone && isLeft[static_cast<std::size_t>(row)]) row = kNone;
}
