#pragma once

#include "host/kxdb/object_record.h"

// The members of an object in little room: ids that follow one another, as in a list of what was drawn in
// turn, are one run.
class PackedRecord {
 public:
  PackedRecord() = default;
  explicit PackedRecord(const KxDbObject& object);

  Kstx::ErrorStatus writeTo(KxDbObject& object) const;
  std::size_t size() const { return runs_.size(); }

  friend bool operator==(const PackedRecord&, const PackedRecord&) = default;

 private:
  struct Run {
    StoredValue first;
    std::uint64_t length = 1;

    // The value in this place; only ids make runs of more than one.
    StoredValue operator[](std::uint64_t place) const;
    friend bool operator==(const Run&, const Run&) = default;
  };

  std::vector<Run> runs_;
};
