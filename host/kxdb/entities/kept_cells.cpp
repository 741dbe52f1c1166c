/*
 * Shares the cells of a table, in parts, with what is kept of it. While the table still has a
 * part, its KeptCellPart reads the cells there through a weak pointer. When the table leaves the
 * part, the cells are packed into a record, and shown() makes a table part of them again. Writing
 * and comparing go through the cells of all parts in a row, however these are divided.
 */
#include "host/kxdb/entities/kept_cells.h"

#include <algorithm>
#include <new>
#include <utility>

#include "host/kxdb/entities/cell_members.h"
#include "host/kxdb/file/record_filer.h"
#include "host/kxdb/packed_values.h"

namespace {

std::string packed(std::vector<KxDbTableCell> cells) {
  PackingFiler filer;
  const int first = cells.front().row;
  for (KxDbTableCell& cell : cells) {
    // Rows count from the part's first one, so that rows 7, 7, 8 are packed as 0, 0, 1; cells()
    // adds firstRow again. There has to be at least one cell.
    cell.row -= first;
    writeMember(filer, cell);
  }
  std::string record = filer.take();
  record.shrink_to_fit();
  return record;
}

using Parts = std::vector<std::shared_ptr<KeptCellPart>>;

// The cells of several parts, one after the other.
class CellsOf {
 public:
  CellsOf(Parts::const_iterator first, Parts::const_iterator end) : next_(first), end_(end) {}

  // Null at the end.
  const KxDbTableCell* next() {
    if (at_ == cells_.size() && next_ == end_) return nullptr;
    if (at_ == cells_.size()) {
      // This replaces the cells of the part before, so a pointer returned earlier ends here.
      cells_ = (*next_++)->cells();
      at_ = 0;
    }
    return &cells_[at_++];
  }

 private:
  Parts::const_iterator next_;
  const Parts::const_iterator end_;
  std::vector<KxDbTableCell> cells_;
  std::size_t at_ = 0;
};

bool areSame(const KxDbTableCell& cell, const KxDbTableCell& other) {
  PackingFiler filer, otherFiler;
  writeMember(filer, cell);
  writeMember(otherFiler, other);
  return arePackedAlike(filer.take(), otherFiler.take());
}

}  // namespace

KxDbCellPart::~KxDbCellPart() {
  // A count of 1 is this part's own, so nobody else would miss the cells.
  if (!kept || kept.use_count() == 1) return;
  try {
    leaveKept();
  } catch (const std::bad_alloc&) {
    // Packing needs memory and a destructor mustn't throw, so the cells are handed over unpacked,
    // which allocates nothing.
    kept->take(cells);
  }
}

void KxDbCellPart::leaveKept() {
  if (kept && kept.use_count() > 1) kept->leave(*this);
  kept.reset();
}

KeptCellPart::KeptCellPart(const std::shared_ptr<KxDbCellPart>& table)
    : firstRow(table->cells.front().row),
      lastRow(table->cells.back().row),
      table_(table),
      count_(static_cast<int>(table->cells.size())) {}

void KeptCellPart::leave(KxDbCellPart& table) {
  // A record that is there already is shared instead of packed again, so it has to match the
  // cells.
  if (!table.record) table.record = std::make_shared<const std::string>(packed(table.cells));
  record_ = table.record;
  table_.reset();
}

void KeptCellPart::take(std::vector<KxDbTableCell>& cells) noexcept {
  cells_.swap(cells);
  table_.reset();
}

const std::string* KeptCellPart::record() const {
  const auto table = table_.lock();
  return table ? table->record.get() : record_.get();
}

std::vector<KxDbTableCell> KeptCellPart::cells() const {
  // The cells are in one of three places: with the table, unpacked after a lack of memory, or in
  // the record.
  if (const auto table = table_.lock()) return table->cells;
  if (!record_) return cells_;
  std::vector<StoredValue> values;
  for (PackedValues read(*record_); !read.isAtEnd();) values.push_back(read.next());
  std::vector<KxDbTableCell> cells;
  for (RecordFiler filer(std::as_const(values)); !filer.isAtEnd();) {
    readMember(filer, cells.emplace_back());
    cells.back().row += firstRow;
  }
  return cells;
}

std::shared_ptr<KxDbCellPart> KeptCellPart::shown(const std::shared_ptr<KeptCellPart>& kept) {
  if (auto table = kept->table_.lock()) return table;
  // The cells have to be read before the record moves to the new part. Until that is made, kept
  // stays unchanged, even if memory runs out.
  auto table = std::make_shared<KxDbCellPart>(kept->cells());
  table->record = std::exchange(kept->record_, nullptr);
  table->kept = kept;
  kept->table_ = table;
  kept->cells_ = {};
  return table;
}

void KeptCells::writeTo(KxDbDwgFiler& filer) const {
  int length = 0;
  for (const auto& part : parts) length += part->count();
  // The number of all cells comes first, so the division into parts leaves no trace in what is
  // written.
  filer.writeInt(length);
  CellsOf cells(parts.begin(), parts.end());
  while (const KxDbTableCell* cell = cells.next()) writeMember(filer, *cell);
}

bool KeptCells::isSame(const KxDbSharedMembers& other) const {
  const Parts& others = static_cast<const KeptCells&>(other).parts;
  // Parts are compared by pointer first. Those shared at the start and at the end are the same for
  // sure and needn't be unpacked.
  const auto [first, otherFirst] = std::mismatch(parts.begin(), parts.end(), others.begin(), others.end());
  auto end = parts.end(), otherEnd = others.end();
  while (end != first && otherEnd != otherFirst && end[-1] == otherEnd[-1]) --end, --otherEnd;
  CellsOf cells(first, end), otherCells(otherFirst, otherEnd);
  for (;;) {
    const KxDbTableCell *cell = cells.next(), *otherCell = otherCells.next();
    // Both at the end at once means the same cells; if only one is, the other has more.
    if (!cell || !otherCell) return cell == otherCell;
    if (!areSame(*cell, *otherCell)) return false;
  }
}

std::size_t KeptCells::size() const {
  std::size_t size = 0;
  for (const auto& part : parts) size += part->size();
  return size;
}
