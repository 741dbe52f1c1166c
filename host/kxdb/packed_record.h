#pragma once

#include <memory>
#include <span>
#include <string>
#include <variant>
#include <vector>

#include "host/kxdb/file/object_record.h"

class KxDbSharedMembers;

// The members of an object in little room. What a record has in common with an earlier one of the same
// object, both hold together.
class PackedRecord {
 public:
  PackedRecord() = default;
  explicit PackedRecord(const KxDbObject& object, const PackedRecord& earlier = {});

  bool isEmpty() const { return pieces_.empty(); }
  ObjectRecord unpacked() const;
  Kstx::ErrorStatus writeTo(KxDbObject& object) const;
  // In bytes.
  std::size_t size() const;
  // Whether it is worth while to share parts of it.
  bool isLarge() const { return pieces_.size() > 1; }

  // Whether the values are the same, as 0 and -0 are.
  friend bool operator==(const PackedRecord& a, const PackedRecord& b);

 private:
  using Bytes = std::shared_ptr<const std::string>;  // cut anywhere
  using Shared = std::shared_ptr<const KxDbSharedMembers>;
  using Piece = std::variant<Bytes, Shared>;
  using Pieces = std::span<const Piece>;

  class Filer;
  class Reader;

  void add(std::string_view bytes, Pieces earlier);
  void append(std::string_view bytes, std::size_t size);
  static Pieces bytesFirstIn(Pieces pieces);
  static std::string whole(Pieces bytes);
  template <typename TakeShared>
  void unpack(std::vector<StoredValue>& values, TakeShared takeShared) const;

  std::vector<Piece> pieces_;
};
