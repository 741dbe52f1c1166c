#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "host/kxdb/file/object_record.h"
#include "host/kxdb/file/written_members.h"

// Makes bytes of members, in memory only. Ids that follow one another, as in a list of what was drawn in
// turn, take the room of one.
class PackingFiler : public WrittenMembers {
 public:
  // What was written since the last time.
  std::string take();

  void writeClass(const KxRxClass* owner) override;
  void writeMark(KxDbStructMark mark) override;
  Kstx::ErrorStatus writeBool(bool value) override;
  Kstx::ErrorStatus writeInt(int value) override;
  Kstx::ErrorStatus writeInt64(std::int64_t value) override;
  Kstx::ErrorStatus writeDouble(double value) override;
  Kstx::ErrorStatus writePoint(const KxGePoint3d& value) override;
  Kstx::ErrorStatus writeString(const KxString& value) override;
  Kstx::ErrorStatus writeBytes(const KxArray<std::uint8_t>& value) override;

 private:
  void writeId(KxDbReference kind, KxDbObjectId id) override;
  void endIds();
  void start(unsigned type, unsigned detail = 0);
  void number(std::uint64_t value);
  void difference(std::uint64_t value);
  void real(double value);

  std::string bytes_;
  StoredId first_{};        // of those that are still to be written
  std::uint64_t ids_ = 0;   // how many they are
  std::uint64_t last_ = 0;  // number of the last one that was
};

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

// Whether the values are the same, as 0 and -0 are.
bool arePackedAlike(const std::string& bytes, const std::string& others);
