#pragma once

#include <memory>

#include "host/kxdb/file/object_record.h"

// The members of an object in little room: ids that follow one another, as in a list of what was drawn in
// turn, are one run. What a record has in common with an earlier one of the same object, both hold together.
class PackedRecord {
 public:
  PackedRecord() = default;
  explicit PackedRecord(const KxDbObject& object, const PackedRecord& earlier = {});

  ObjectRecord unpacked() const;
  Kstx::ErrorStatus writeTo(KxDbObject& object) const { return unpacked().writeTo(object); }
  std::size_t size() const;
  // Whether it is worth while to share parts of it.
  bool isLarge() const { return pieces_.size() > 1; }

  friend bool operator==(const PackedRecord& a, const PackedRecord& b);

 private:
  struct Run {
    StoredValue first;
    std::uint64_t length = 1;

    // The value in this place; only ids make runs of more than one.
    StoredValue operator[](std::uint64_t place) const;
    friend bool operator==(const Run&, const Run&) = default;
  };

  using Piece = std::vector<Run>;

  static bool isAt(const Piece& piece, const std::vector<Run>& runs, std::size_t start);
  void append(std::vector<Run>& runs, std::size_t start, std::size_t end);

  std::vector<std::shared_ptr<const Piece>> pieces_;
};
