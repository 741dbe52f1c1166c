#pragma once

#include <memory>
#include <string>
#include <vector>

#include "host/kxdb/file/object_record.h"

// The members of an object in little room. What a record has in common with an earlier one of the same
// object, both hold together.
class PackedRecord {
 public:
  PackedRecord() = default;
  explicit PackedRecord(const KxDbObject& object, const PackedRecord& earlier = {});

  bool isEmpty() const { return pieces_.empty(); }
  ObjectRecord unpacked() const;
  Kstx::ErrorStatus writeTo(KxDbObject& object) const { return unpacked().writeTo(object); }
  // In bytes.
  std::size_t size() const;
  // Whether it is worth while to share parts of it.
  bool isLarge() const { return pieces_.size() > 1; }

  // Whether the values are the same, as 0 and -0 are.
  friend bool operator==(const PackedRecord& a, const PackedRecord& b);

 private:
  void append(std::string_view bytes, std::size_t size);
  std::string whole() const;

  std::vector<std::shared_ptr<const std::string>> pieces_;  // cut anywhere
};
