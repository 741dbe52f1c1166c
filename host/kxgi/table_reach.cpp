#include "host/kxgi/table_reach.h"

#include <algorithm>
#include <map>
#include <tuple>

#include "host/kxdb/entities/kept_cells.h"
#include "host/kxgi/picture.h"

namespace {

KxGeMatrix3d toWorld(const KxDbTable& table) {
  const TableFrame frame(table);
  return KxGeMatrix3d::alignment(frame.origin, frame.direction, frame.advance, table.normal().normal());
}

// Whether a merged block is cut where the table is broken.
bool isAnyBlockCut(const KxDbTable& table) {
  std::set<int> borders;
  for (const TableGrid::Fragment& fragment : table.grid().fragments)
    for (const TableGrid::Band& band : fragment.bands) borders.insert(band.first);
  return std::any_of(table.merges().begin(), table.merges().end(), [&](const KxCellRange& block) {
    const auto next = borders.upper_bound(block.topRow);
    return next != borders.end() && *next <= block.bottomRow;
  });
}

constexpr int kNone = -1;

// How far down the cells of each row have come since earlier; none where they have changed.
class Shifts {
 public:
  explicit Shifts(int rows) : shifts_(static_cast<std::size_t>(rows)) {}

  void note(const KeptCellPart& part, std::optional<int> shift) {
    for (int row = part.firstRow; row <= part.lastRow; ++row) {
      Shift& known = shifts_[static_cast<std::size_t>(row)];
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

TableReach::Basis::Basis(const KxDbTable& table)
    : columns(table.columns()),
      style(table.tableStyle()),
      direction(table.direction()),
      normal(table.normal()),
      flow(table.flowDirection()),
      scale(table.styleScale()) {}

// Where each row with its cells stood the last time; none for those that have changed.
std::vector<int> TableReach::earlierRows(const KxDbTable& table, const KxDbSharedMembers& cells) const {
  const int count = table.numRows();
  std::vector<int> earlier(static_cast<std::size_t>(count), kNone);
  if (!cells_) return earlier;
  Shifts shifts(count), earlierShifts(lines_.length());
  std::map<const void*, const KeptCellPart*> before;
  const auto keyOf = [](const KeptCellPart& part) {
    return part.record() ? static_cast<const void*>(part.record()) : &part;
  };
  for (const auto& part : static_cast<const KeptCells&>(*cells_).parts)
    if (!before.emplace(keyOf(*part), part.get()).second) earlierShifts.note(*part, std::nullopt);
  for (const auto& part : static_cast<const KeptCells&>(cells).parts) {
    const auto found = before.find(keyOf(*part));
    if (found == before.end()) {
      shifts.note(*part, std::nullopt);
      continue;
    }
    const int shift = part->firstRow - found->second->firstRow;
    shifts.note(*part, shift);
    earlierShifts.note(*found->second, shift);
    before.erase(found);
  }
  for (const auto& [key, part] : before) earlierShifts.note(*part, std::nullopt);
  for (int row = 0; row < count; ++row) {
    const int shift = shifts.of(row).value_or(0), from = row - shift;
    if (shifts.allows(row, shift) && earlierShifts.allows(from, shift) && lines_[from] == table.rows()[row])
      earlier[static_cast<std::size_t>(row)] = from;
  }
  return earlier;
}

// What a merged block shows hangs on all its rows.
void TableReach::leaveChangedBlocks(const KxDbTable& table, std::vector<int>& earlier) const {
  const auto isBefore = [](const KxCellRange& a, const KxCellRange& b) {
    return std::tie(a.topRow, a.leftColumn, a.bottomRow, a.rightColumn) <
           std::tie(b.topRow, b.leftColumn, b.bottomRow, b.rightColumn);
  };
  std::set<KxCellRange, decltype(isBefore)> gone(merges_.begin(), merges_.end(), isBefore);
  const auto place = [&](int row) -> int& { return earlier[static_cast<std::size_t>(row)]; };
  for (const KxCellRange& block : table.merges()) {
    const int top = place(block.topRow);
    bool isSame = top != kNone;
    for (int row = block.topRow; row <= block.bottomRow; ++row)
      isSame = isSame && place(row) == top + row - block.topRow;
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

bool TableReach::isStale(const Row& row, const std::set<KxDbObjectId>& changedFields) const {
  return row.showsBlocks ||
         (!changedFields.empty() && std::any_of(row.fields.begin(), row.fields.end(),
                                                [&](KxDbObjectId id) { return changedFields.contains(id); }));
}

bool TableReach::follow(const KxDbTable& table, const std::set<KxDbObjectId>& changedFields) {
  if (table.grid().fragments.size() > 1 && isAnyBlockCut(table)) return false;
  if (const Basis basis(table); basis_ != basis) {
    *this = {};
    basis_ = basis;
  }
  auto cells = table.cells().kept();
  std::vector<int> earlier = earlierRows(table, *cells);
  leaveChangedBlocks(table, earlier);
  std::vector<Row> rows(earlier.size());
  for (std::size_t i = 0; i < rows.size(); ++i) {
    const Row* before = earlier[i] == kNone ? nullptr : &rows_[static_cast<std::size_t>(earlier[i])];
    if (before && !isStale(*before, changedFields))
      rows[i] = *before;
    else if (!look(table, static_cast<int>(i), rows[i]))
      return false;
  }
  rows_ = std::move(rows);
  lines_ = table.rows();
  merges_ = table.merges();
  cells_ = std::move(cells);
  return true;
}

// As if the table weren't broken.
bool TableReach::look(const KxDbTable& table, int number, Row& row) {
  const KxArray<KxDbTableCell>& cells = table.cells();
  auto cell = cells.from(number);
  if (cell == cells.end() || cell->row != number) return true;
  for (; cell != cells.end() && cell->row == number; ++cell) {
    row.hasOwnLines = row.hasOwnLines || !cell->edges.isEmpty();
    for (const KxDbCellContent& content : cell->contents) {
      if (!content.field.isNull()) row.fields.push_back(content.field);
      row.showsBlocks = row.showsBlocks || content.type == KxDb::kCellContentBlock;
    }
  }
  Picture picture{KxGsView()};
  TablePicture(table, picture).drawCells(0, {0, table.numRows() - 1, 0}, number);
  const KxGeMatrix3d toTable = toWorld(table).inverse();
  const KxGeVector3d start{0, table.grid().rowsBetween(0, number), 0};
  for (const Picture::Element& element : picture.elements())
    for (const KxGePoint3d& point : element.points) row.reach.add(toTable * point - start);
  return !picture.dependsOnView();
}

Box TableReach::boxIn(const TableGrid& grid, const TableGrid::Fragment& fragment, const TableGrid::Band& band,
                      int row) const {
  Box box = rows_[static_cast<std::size_t>(row)].reach;
  if (box.isEmpty()) return box;
  const KxGeVector3d start{fragment.offset, band.start + grid.rowsBetween(band.first, row), 0};
  box.least = box.least + start;
  box.most = box.most + start;
  return box;
}

EntityBox TableReach::box(const KxDbTable& table) const {
  const TableGrid& grid = table.grid();
  Box box;
  for (const TableGrid::Fragment& fragment : grid.fragments) {
    const TableGrid::Band& last = fragment.bands.back();
    box.add({fragment.offset, 0, 0});
    box.add({fragment.offset + grid.width(), last.start + grid.rowsBetween(last.first, last.last + 1), 0});
    for (const TableGrid::Band& band : fragment.bands)
      for (int row = band.first; row <= band.last; ++row) box.add(boxIn(grid, fragment, band, row));
  }
  const BoxTransform place(toWorld(table));
  // Lines may be hidden.
  const bool hasOwnLines =
      std::any_of(rows_.begin(), rows_.end(), [](const Row& row) { return row.hasOwnLines; });
  return {place(box), place.keepsAxes() && !hasOwnLines};
}

RowTest TableReach::rowsWithin(const KxDbTable& table,
                               const std::function<bool(const EntityBox&)>& matters) const {
  return [this, &grid = table.grid(), place = BoxTransform(toWorld(table)), matters](
             const TableGrid::Fragment& fragment, const TableGrid::Band& band, int row) {
    const Box box = boxIn(grid, fragment, band, row);
    return !box.isEmpty() && matters(EntityBox{place(box)});
  };
}
