/*
 * Holds a table's cells in order of row and column, cut into parts that copies can share. starts_
 * has the index of each part's first cell and, at its end, the number of cells. Changes reach a
 * part through own or changing, which copy it first if it is held elsewhere, and whatever alters
 * the number of cells calls countFrom afterwards.
 */
#include "kxdb/table_cells.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "host/kxdb/entities/kept_cells.h"

namespace {

using Cells = KxArray<KxDbTableCell>;

// A change costs a part for undo and the list of all parts; this makes the sum small.
std::size_t partSize(int cells) {
  // With s cells in a part and n in all, a change costs 50 s + 16 n / s bytes, which is least at s
  // = sqrt(16 n / 50). For 20000 cells that is 80; up to 200 cells the floor of 8 holds.
  constexpr double kSmallest = 8, kBytesForCell = 50, kBytesForPart = 16;
  return static_cast<std::size_t>(std::max(kSmallest, std::sqrt(cells * kBytesForPart / kBytesForCell)));
}

}  // namespace

// Of the one behind the last cell as well.
std::size_t Cells::partWith(int i) const {
  // With starts_ at 0, 10, 25, index 10 gives part 1. Index 25, the one behind the end, gives 2,
  // which is no part.
  return static_cast<std::size_t>(std::upper_bound(starts_.begin(), starts_.end(), i) - starts_.begin()) - 1;
}

void Cells::countFrom(std::size_t part) {
  starts_.resize(parts_.size() + 1);
  for (; part < parts_.size(); ++part)
    starts_[part + 1] = starts_[part] + static_cast<int>(parts_[part]->cells.size());
}

void Cells::add(std::size_t part, std::vector<KxDbTableCell> cells) {
  parts_.insert(parts_.begin() + static_cast<std::ptrdiff_t>(part),
                std::make_shared<KxDbCellPart>(std::move(cells)));
}

// Copies go on having the part as it is.
KxDbCellPart& Cells::own(std::size_t part) {
  std::shared_ptr<KxDbCellPart>& held = parts_[part];
  if (held.use_count() > 1) {
    auto copy = std::make_shared<KxDbCellPart>(held->cells);
    copy->record = held->record;
    held = std::move(copy);
  } else {
    held->leaveKept();
  }
  return *held;
}

// Drops the record, which own keeps. moveRows relies on the difference: parts that shift as a
// whole go through own alone.
std::vector<KxDbTableCell>& Cells::changing(std::size_t part) {
  KxDbCellPart& held = own(part);
  held.record.reset();
  return held.cells;
}

KxDbTableCell& Cells::operator[](int i) {
  const std::size_t part = partWith(i);
  return changing(part).at(static_cast<std::size_t>(i - starts_[part]));
}

void Cells::moveRows(int from, int count) {
  // Cells up to the start of the next part go one by one, and a part that shifts only partly loses
  // its record.
  for (; from < length() && from > starts_[partWith(from)]; ++from) (*this)[from].row += count;
  for (std::size_t part = partWith(from); part < parts_.size(); ++part)
    for (KxDbTableCell& cell : own(part).cells) cell.row += count;
}

Cells::Iterator Cells::from(int row, int column) const {
  const auto isBefore = [&](const KxDbTableCell& cell) {
    return std::pair(cell.row, cell.column) < std::pair(row, column);
  };
  // Looks at the last cell of a part, so no part may be empty.
  const auto part = std::partition_point(parts_.begin(), parts_.end(),
                                         [&](const auto& held) { return isBefore(held->cells.back()); });
  if (part == parts_.end()) return end();
  const std::vector<KxDbTableCell>& cells = (*part)->cells;
  const auto cell = std::partition_point(cells.begin(), cells.end(), isBefore);
  return {*this, static_cast<std::size_t>(part - parts_.begin()),
          static_cast<std::size_t>(cell - cells.begin())};
}

int Cells::append(const KxDbTableCell& cell) {
  insertAt(length(), cell);
  return length() - 1;
}

// What is added one after the other fills one part after the other.
Cells& Cells::insertAt(int i, const KxDbTableCell& cell) {
  const std::size_t most = partSize(length());
  std::size_t part = partWith(i);
  // At a boundary the cell goes to the end of the earlier part. When i is the length, this also
  // turns the result of partWith into a real part.
  if (part > 0 && starts_[part] == i) --part;
  const bool isAtEnd = i == length();
  if (parts_.empty() || (isAtEnd && parts_[part]->cells.size() >= most)) {
    add(parts_.size(), {cell});
    countFrom(parts_.size() - 1);
    joinSmallParts();
    return *this;
  }
  std::vector<KxDbTableCell>& cells = changing(part);
  cells.insert(cells.begin() + (i - starts_[part]), cell);
  // With most at 8, the 17th cell splits a part into 8 and 9. The reference stays good when add
  // shifts parts_, since that moves only pointers to the parts.
  if (cells.size() > 2 * most) {
    const auto middle = cells.begin() + static_cast<std::ptrdiff_t>(cells.size() / 2);
    add(part + 1, {std::move_iterator(middle), std::move_iterator(cells.end())});
    cells.erase(middle, cells.end());
  }
  countFrom(part);
  return *this;
}

Cells& Cells::removeAt(int i) {
  const std::size_t part = partWith(i);
  std::vector<KxDbTableCell>& cells = changing(part);
  cells.erase(cells.begin() + (i - starts_[part]));
  if (cells.empty()) parts_.erase(parts_.begin() + static_cast<std::ptrdiff_t>(part));
  countFrom(part);
  joinSmallParts();
  return *this;
}

// As they stay behind when the table has grown since, or has lost many cells.
void Cells::joinSmallParts() {
  constexpr std::size_t kFew = 8;
  const std::size_t most = partSize(length()), needed = static_cast<std::size_t>(length()) / most + 1;
  // 200 cells in parts of 8 need 26 by this count, so joining waits for 39 parts. That keeps the
  // copying of all cells rare.
  if (parts_.size() < kFew || 2 * parts_.size() < 3 * needed) return;
  KxArray joined;
  std::vector<KxDbTableCell> next;
  for (const KxDbTableCell& cell : *this) {
    next.push_back(cell);
    if (next.size() == most) joined.add(joined.parts_.size(), std::exchange(next, {}));
  }
  if (!next.empty()) joined.add(joined.parts_.size(), std::move(next));
  joined.countFrom(0);
  *this = std::move(joined);
}

std::shared_ptr<const KxDbSharedMembers> Cells::kept() const {
  std::vector<std::shared_ptr<KeptCellPart>> kept;
  kept.reserve(parts_.size());
  for (const auto& part : parts_) {
    // Later calls reuse what the part already has, so an unchanged part isn't kept twice.
    if (!part->kept) part->kept = std::make_shared<KeptCellPart>(part);
    kept.push_back(part->kept);
  }
  return std::make_shared<KeptCells>(std::move(kept));
}

void Cells::bringBack(const KxDbSharedMembers& kept) {
  KxArray earlier;
  // The cast relies on the argument having come from kept().
  for (const auto& part : static_cast<const KeptCells&>(kept).parts)
    earlier.parts_.push_back(KeptCellPart::shown(part));
  earlier.countFrom(0);
  *this = std::move(earlier);
}
