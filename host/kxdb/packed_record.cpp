#include "host/kxdb/packed_record.h"

#include <algorithm>
#include <iterator>

namespace {
constexpr std::size_t kPiece = 128;  // runs
}

StoredValue PackedRecord::Run::operator[](std::uint64_t place) const {
  if (place == 0) return first;
  const auto& id = std::get<StoredId>(first);
  return StoredId{id.kind, KxDbObjectId(id.id.number() + place)};
}

// Pieces are found again from both ends, so that it does no harm when what changed has grown.
PackedRecord::PackedRecord(const KxDbObject& object, const PackedRecord& earlier) {
  ObjectRecord members(object);
  std::vector<Run> runs;
  for (StoredValue& value : members.values) {
    const bool continues = !runs.empty() && std::holds_alternative<StoredId>(value) &&
                           std::holds_alternative<StoredId>(runs.back().first) &&
                           value == runs.back()[runs.back().length];
    if (continues)
      ++runs.back().length;
    else
      runs.push_back({std::move(value)});
  }
  // Many insertions leave many small pieces; then whole ones are worth their room.
  if (earlier.pieces_.size() > 2 * runs.size() / kPiece + 2) {
    append(runs, 0, runs.size());
    return;
  }
  std::size_t start = 0, end = runs.size();
  auto last = earlier.pieces_.rbegin();
  for (; last != earlier.pieces_.rend(); end -= (*last++)->size())
    if ((*last)->size() > end || !isAt(**last, runs, end - (*last)->size())) break;
  for (const auto& piece : earlier.pieces_) {
    const std::size_t next = start + piece->size();
    if (next > end) break;
    if (isAt(*piece, runs, start))
      pieces_.push_back(piece);
    else
      append(runs, start, next);
    start = next;
  }
  append(runs, start, end);
  pieces_.insert(pieces_.end(), last.base(), earlier.pieces_.end());
}

bool PackedRecord::isAt(const Piece& piece, const std::vector<Run>& runs, std::size_t start) {
  return std::equal(piece.begin(), piece.end(), runs.begin() + static_cast<std::ptrdiff_t>(start));
}

void PackedRecord::append(std::vector<Run>& runs, std::size_t start, std::size_t end) {
  const auto at = [&](std::size_t place) {
    return std::move_iterator(runs.begin() + static_cast<std::ptrdiff_t>(place));
  };
  for (; start < end; start += kPiece)
    pieces_.push_back(std::make_shared<const Piece>(at(start), at(std::min(start + kPiece, end))));
}

std::size_t PackedRecord::size() const {
  std::size_t size = 0;
  for (const auto& piece : pieces_) size += piece->size();
  return size;
}

bool operator==(const PackedRecord& a, const PackedRecord& b) {
  if (a.pieces_ == b.pieces_) return true;
  if (a.size() != b.size()) return false;
  std::size_t piece = 0, place = 0;  // in b
  for (const auto& own : a.pieces_)
    for (const PackedRecord::Run& run : *own) {
      while (place == b.pieces_[piece]->size()) ++piece, place = 0;
      if (!(run == (*b.pieces_[piece])[place++])) return false;
    }
  return true;
}

ObjectRecord PackedRecord::unpacked() const {
  ObjectRecord members;
  for (const auto& piece : pieces_)
    for (const Run& run : *piece)
      for (std::uint64_t place = 0; place < run.length; ++place) members.values.push_back(run[place]);
  return members;
}
