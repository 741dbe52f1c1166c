#include "host/kxdb/entities/kept_cells.h"

#include <algorithm>
#include <new>
#include <utility>

#include "host/kxdb/entities/cell_members.h"
#include "host/kxdb/file/record_filer.h"
#include "host/kxdb/packed_values.h"

namespace {

std::string packed(const std::vector<KxDbTableCell>& cells) {
  PackingFiler filer;
  for (const KxDbTableCell& cell : cells) writeMember(filer, cell);
  return filer.take();
}

using Parts = std::vector<std::shared_ptr<KeptCellPart>>;

// The values of several parts, one after the other.
class ValuesOf {
 public:
  ValuesOf(Parts::const_iterator first, Parts::const_iterator end) : next_(first), end_(end) { goOn(); }

  bool isAtEnd() const { return values_.isAtEnd(); }
  StoredValue next() {
    StoredValue value = values_.next();
    goOn();
    return value;
  }

 private:
  void goOn() {
    while (values_.isAtEnd() && next_ != end_) {
      record_ = (*next_++)->record();
      values_ = PackedValues(record_);
    }
  }

  Parts::const_iterator next_, end_;
  std::string record_;
  PackedValues values_{{}};
};

}  // namespace

KxDbCellPart::~KxDbCellPart() {
  if (!kept || kept.use_count() == 1) return;
  try {
    leaveKept();
  } catch (const std::bad_alloc&) {
    kept->take(cells);
  }
}

void KxDbCellPart::leaveKept() {
  if (kept && kept.use_count() > 1) kept->pack(cells);
  kept.reset();
}

void KeptCellPart::pack(const std::vector<KxDbTableCell>& cells) {
  packed_ = packed(cells);
  table.reset();
}

void KeptCellPart::take(std::vector<KxDbTableCell>& cells) noexcept {
  unpacked_.swap(cells);
  table.reset();
}

std::string KeptCellPart::record() const {
  const auto shown = table.lock();
  return shown ? packed(shown->cells) : unpacked_.empty() ? packed_ : packed(unpacked_);
}

std::vector<KxDbTableCell> KeptCellPart::cells() const {
  if (const auto shown = table.lock()) return shown->cells;
  if (!unpacked_.empty()) return unpacked_;
  std::vector<StoredValue> values;
  for (PackedValues read(packed_); !read.isAtEnd();) values.push_back(read.next());
  std::vector<KxDbTableCell> cells;
  for (RecordFiler filer(std::as_const(values)); !filer.isAtEnd();) readMember(filer, cells.emplace_back());
  return cells;
}

std::shared_ptr<KxDbCellPart> KeptCellPart::shown(const std::shared_ptr<KeptCellPart>& kept) {
  if (auto shown = kept->table.lock()) return shown;
  auto shown = std::make_shared<KxDbCellPart>(kept->cells());
  shown->kept = kept;
  kept->table = shown;
  kept->packed_ = {};
  kept->unpacked_ = {};
  return shown;
}

void KeptCells::writeTo(KxDbDwgFiler& filer) const {
  int length = 0;
  for (const auto& part : parts) length += static_cast<int>(part->cells().size());
  filer.writeInt(length);
  for (const auto& part : parts)
    for (const KxDbTableCell& cell : part->cells()) writeMember(filer, cell);
}

bool KeptCells::isSame(const KxDbSharedMembers& other) const {
  const Parts& others = static_cast<const KeptCells&>(other).parts;
  const auto [first, otherFirst] = std::mismatch(parts.begin(), parts.end(), others.begin(), others.end());
  auto end = parts.end(), otherEnd = others.end();
  while (end != first && otherEnd != otherFirst && end[-1] == otherEnd[-1]) --end, --otherEnd;
  if (end - first == 1 && otherEnd - otherFirst == 1 && (*first)->record() == (*otherFirst)->record())
    return true;
  ValuesOf values(first, end), otherValues(otherFirst, otherEnd);
  while (!values.isAtEnd() && !otherValues.isAtEnd())
    if (values.next() != otherValues.next()) return false;
  return values.isAtEnd() && otherValues.isAtEnd();
}

std::size_t KeptCells::size() const {
  std::size_t size = 0;
  for (const auto& part : parts) size += part->size();
  return size;
}
