/*
 * Packs an object's members into bytes and unpacks them again, so that many states of one object
 * cost little room. The bytes are cut into pieces, and a new record points to the pieces of an
 * earlier one wherever they are unchanged. Members that an object shares are held by pointer
 * between the stretches of bytes. That order must survive packing and unpacking, since values are
 * told apart by nothing but their place.
 */
#include "host/kxdb/packed_record.h"

#include <algorithm>
#include <cmath>

#include "host/kxdb/drawings.h"
#include "host/kxdb/file/record_filer.h"
#include "host/kxdb/file/shared_members.h"
#include "host/kxdb/packed_values.h"

// Takes the members that an object shares each for itself, and as bytes what stands between them.
class PackedRecord::Filer : public PackingFiler {
 public:
  // The earlier pieces are only looked at here, so the earlier record has to last until end() was
  // called for the last time.
  Filer(PackedRecord& record, Pieces earlier) : record_(record), earlier_(earlier) {}

  FilerType filerType() const override { return kUndoFiler; }
  void writeShared(const std::shared_ptr<const KxDbSharedMembers>& members) override {
    // The bytes gathered so far stand before these members, so they have to enter the record
    // first.
    end();
    record_.pieces_.emplace_back(members);
  }
  void end() {
    const Pieces bytes = bytesFirstIn(earlier_);
    record_.add(take(), bytes);
    // Steps past this stretch and the shared members behind it, so that the next stretch is
    // compared with its counterpart. The last one has nothing behind it, hence the min.
    earlier_ = earlier_.subspan(std::min(bytes.size() + 1, earlier_.size()));
  }

 private:
  PackedRecord& record_;
  Pieces earlier_;
};

class PackedRecord::Reader : public RecordFiler {
 public:
  Reader(const std::vector<StoredValue>& values, const std::vector<Shared>& shared)
      : RecordFiler(values), next_(shared.begin()) {}

  FilerType filerType() const override { return kUndoFiler; }
  // The object has to ask for its shared members in the order in which it wrote them, and no more
  // often.
  Shared readShared() override { return *next_++; }

 private:
  std::vector<Shared>::const_iterator next_;
};

namespace {

// A change costs a piece and the list of all pieces; this makes the sum small.
std::size_t pieceSize(std::size_t size) {
  constexpr std::size_t kSmallest = 256, kForPiece = sizeof(std::shared_ptr<const std::string>);
  // For n bytes in pieces of s the sum s + n / s * kForPiece is smallest at this root. With
  // pointers of 16 bytes, 1,000,000 bytes make pieces of 4000: 250 of them, whose list takes 4000
  // bytes too. Below 4096 bytes the smallest size holds.
  return std::max(kSmallest, static_cast<std::size_t>(std::sqrt(static_cast<double>(size * kForPiece))));
}

}  // namespace

PackedRecord::PackedRecord(const KxDbObject& object, const PackedRecord& earlier) {
  Filer filer(*this, earlier.pieces_);
  ObjectAccess::write(object, filer);
  // What follows the last shared members, or everything if there are none, is still in the filer.
  filer.end();
}

// What stands before the next members that are shared.
PackedRecord::Pieces PackedRecord::bytesFirstIn(Pieces pieces) {
  const auto end = std::find_if(pieces.begin(), pieces.end(),
                                [](const Piece& piece) { return std::holds_alternative<Shared>(piece); });
  return pieces.first(static_cast<std::size_t>(end - pieces.begin()));
}

// Pieces are found again from both ends, so that it does no harm when what changed has grown.
void PackedRecord::add(std::string_view left, Pieces earlier) {
  const auto bytesOf = [](const Piece& piece) -> const std::string& { return *std::get<Bytes>(piece); };
  // For 10,000 bytes and 16-byte pointers a piece has 400, so with more than 52 earlier pieces all
  // is cut afresh.
  const std::size_t size = pieceSize(left.size());
  // Many insertions leave many small pieces; then whole ones are worth their room.
  if (earlier.size() > 2 * left.size() / size + 2) return append(left, size);
  std::size_t last = earlier.size();
  // Say the earlier pieces are A, B and C, and B has grown by ten bytes. C is found at the end and
  // set aside, A at the front. B's old length is stored as a new piece, the ten bytes left over as
  // another, and then C follows.
  for (; last > 0 && left.ends_with(bytesOf(earlier[last - 1])); --last)
    left.remove_suffix(bytesOf(earlier[last - 1]).size());
  for (const Piece& piece : earlier.first(last)) {
    const std::string& bytes = bytesOf(piece);
    // Too little is left to fill this piece, so the rest is stored below as it is.
    if (bytes.size() > left.size()) break;
    if (left.starts_with(bytes))
      pieces_.push_back(piece);
    else
      append(left.substr(0, bytes.size()), bytes.size());
    left.remove_prefix(bytes.size());
  }
  append(left, size);
  pieces_.insert(pieces_.end(), earlier.begin() + static_cast<std::ptrdiff_t>(last), earlier.end());
}

void PackedRecord::append(std::string_view bytes, std::size_t size) {
  // Pieces are never empty, and the last one may be shorter than the others.
  for (; !bytes.empty(); bytes.remove_prefix(std::min(size, bytes.size())))
    pieces_.emplace_back(std::make_shared<const std::string>(bytes.substr(0, size)));
}

// Counts the full length, including pieces that other records hold as well.
std::size_t PackedRecord::size() const {
  std::size_t size = 0;
  for (const Piece& piece : pieces_) size += std::visit([](const auto& held) { return held->size(); }, piece);
  return size;
}

std::string PackedRecord::whole(Pieces bytes) {
  std::string all;
  for (const Piece& piece : bytes) all += *std::get<Bytes>(piece);
  return all;
}

bool operator==(const PackedRecord& a, const PackedRecord& b) {
  // Records that hold the very same pieces are equal without a look at the bytes.
  if (a.pieces_ == b.pieces_) return true;
  for (PackedRecord::Pieces rest = a.pieces_, others = b.pieces_;;) {
    const PackedRecord::Pieces bytes = PackedRecord::bytesFirstIn(rest),
                               otherBytes = PackedRecord::bytesFirstIn(others);
    // Equal bytes may be cut differently in the two records, so whole stretches are compared, not
    // single pieces.
    if (!arePackedAlike(PackedRecord::whole(bytes), PackedRecord::whole(otherBytes))) return false;
    rest = rest.subspan(bytes.size());
    others = others.subspan(otherBytes.size());
    // Either both end here or they differ. If neither does, both go on with shared members, since
    // the bytes before them were taken off.
    if (rest.empty() || others.empty()) return rest.empty() && others.empty();
    const auto &shared = std::get<PackedRecord::Shared>(rest.front()),
               &otherShared = std::get<PackedRecord::Shared>(others.front());
    // The same pointer settles it; otherwise two separate copies may still have the same content.
    if (shared != otherShared && !shared->isSame(*otherShared)) return false;
    rest = rest.subspan(1);
    others = others.subspan(1);
  }
}

template <typename TakeShared>
void PackedRecord::unpack(std::vector<StoredValue>& values, TakeShared takeShared) const {
  for (Pieces rest = pieces_; !rest.empty();) {
    const Pieces packed = bytesFirstIn(rest);
    // A cut may go through the middle of a value, so the pieces are joined before values are read
    // from them.
    const std::string bytes = whole(packed);
    for (PackedValues read(bytes); !read.isAtEnd();) values.push_back(read.next());
    rest = rest.subspan(packed.size());
    if (rest.empty()) return;
    takeShared(std::get<Shared>(rest.front()));
    rest = rest.subspan(1);
  }
}

ObjectRecord PackedRecord::unpacked() const {
  ObjectRecord members;
  RecordFiler filer(members.values);
  // The shared members are written into the same list while it grows, so they land between the
  // values where they belong.
  unpack(members.values, [&](const Shared& shared) { shared->writeTo(filer); });
  return members;
}

Kstx::ErrorStatus PackedRecord::writeTo(KxDbObject& object) const {
  std::vector<StoredValue> values;
  std::vector<Shared> shared;
  // Here they are kept apart from the values, so that the object gets back the shared members
  // themselves and no copies.
  unpack(values, [&](const Shared& members) { shared.push_back(members); });
  Reader filer(values, shared);
  ObjectAccess::read(object, filer);
  return filer.filerStatus();
}
