#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "host/kxdb/file/object_record.h"

// Values as bytes, in memory only. Ids that follow one another, as in a list of what was drawn in turn, take
// the room of one.
std::string packed(const std::vector<StoredValue>& values);

// Reads them one after the other.
class PackedValues {
 public:
  explicit PackedValues(std::string_view bytes) : bytes_(bytes) {}

  bool isAtEnd() const { return bytes_.empty() && following_ == 0; }
  StoredValue next();

 private:
  std::uint64_t number();
  std::int64_t difference();
  double real();
  StoredValue id(unsigned detail);

  std::string_view bytes_;
  StoredId last_{};
  std::uint64_t following_ = 0;  // ids that are still to come after the last one
};
