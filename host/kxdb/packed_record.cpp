#include "host/kxdb/packed_record.h"

#include <algorithm>
#include <cmath>

#include "host/kxdb/packed_values.h"

namespace {

// A change costs a piece and the list of all pieces; this makes the sum small.
std::size_t pieceSize(std::size_t size) {
  constexpr std::size_t kSmallest = 256, kForPiece = sizeof(std::shared_ptr<const std::string>);
  return std::max(kSmallest, static_cast<std::size_t>(std::sqrt(static_cast<double>(size * kForPiece))));
}

}  // namespace

// Pieces are found again from both ends, so that it does no harm when what changed has grown.
PackedRecord::PackedRecord(const KxDbObject& object, const PackedRecord& earlier) {
  const std::string bytes = packed(ObjectRecord(object).values);
  const std::size_t size = pieceSize(bytes.size());
  std::string_view left = bytes;
  // Many insertions leave many small pieces; then whole ones are worth their room.
  if (earlier.pieces_.size() > 2 * bytes.size() / size + 2) {
    append(left, size);
    return;
  }
  auto last = earlier.pieces_.end();
  for (; last != earlier.pieces_.begin() && left.ends_with(**(last - 1)); --last)
    left.remove_suffix((*(last - 1))->size());
  for (auto piece = earlier.pieces_.begin(); piece != last && (*piece)->size() <= left.size(); ++piece) {
    if (left.starts_with(**piece))
      pieces_.push_back(*piece);
    else
      append(left.substr(0, (*piece)->size()), (*piece)->size());
    left.remove_prefix((*piece)->size());
  }
  append(left, size);
  pieces_.insert(pieces_.end(), last, earlier.pieces_.end());
}

void PackedRecord::append(std::string_view bytes, std::size_t size) {
  for (; !bytes.empty(); bytes.remove_prefix(std::min(size, bytes.size())))
    pieces_.push_back(std::make_shared<const std::string>(bytes.substr(0, size)));
}

std::size_t PackedRecord::size() const {
  std::size_t size = 0;
  for (const auto& piece : pieces_) size += piece->size();
  return size;
}

std::string PackedRecord::whole() const {
  std::string bytes;
  bytes.reserve(size());
  for (const auto& piece : pieces_) bytes += *piece;
  return bytes;
}

bool operator==(const PackedRecord& a, const PackedRecord& b) {
  if (a.pieces_ == b.pieces_) return true;
  const std::string bytes = a.whole(), others = b.whole();
  if (bytes == others) return true;
  PackedValues values(bytes), otherValues(others);
  while (!values.isAtEnd() && !otherValues.isAtEnd())
    if (values.next() != otherValues.next()) return false;
  return values.isAtEnd() && otherValues.isAtEnd();
}

ObjectRecord PackedRecord::unpacked() const {
  const std::string bytes = whole();
  ObjectRecord members;
  for (PackedValues values(bytes); !values.isAtEnd();) members.values.push_back(values.next());
  return members;
}
