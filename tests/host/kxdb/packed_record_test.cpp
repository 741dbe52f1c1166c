/*
 * Checks that values written through a PackingFiler are read back by PackedValues in the same
 * order and unchanged, and that a PackedRecord compares and restores objects by what was packed,
 * down to numbers that do not compare plainly. Writer sends each stored value to the filer call
 * that fits its type.
 */
#include "host/kxdb/packed_record.h"

#include <cmath>
#include <limits>

#include "host/kxdb/file/member_walk.h"
#include "host/kxdb/packed_values.h"
#include "kxdb/curves.h"
#include "tests/host/kxdb/drawing_test.h"

namespace {

using Numbers = std::numeric_limits<double>;

// Hard pointers are the plain case in the list below; another kind is spelled out there.
StoredId pointer(std::uint64_t number) { return {KxDbReference::HardPointer, KxDbObjectId(number)}; }

struct Writer {
  void operator()(bool value) const { filer.writeBool(value); }
  void operator()(int value) const { filer.writeInt(value); }
  void operator()(std::int64_t value) const { filer.writeInt64(value); }
  void operator()(double value) const { filer.writeDouble(value); }
  void operator()(const KxGePoint3d& value) const { filer.writePoint(value); }
  void operator()(const KxString& value) const { filer.writeString(value); }
  void operator()(const KxArray<std::uint8_t>& value) const { filer.writeBytes(value); }
  void operator()(const KxRxClass* value) const { filer.writeClass(value); }
  void operator()(KxDbStructMark value) const { filer.writeMark(value); }
  void operator()(const StoredId& value) const { writeId(filer, value.kind, value.id); }

  KxDbDwgFiler& filer;
};

TEST(PackedValuesTest, GivesEachValueBack) {
  // The values sit at the edges: the ends of the integer ranges, the smallest and largest doubles,
  // a string with a null character and a lone surrogate, empty strings and arrays, a null class,
  // and ids that need more than 32 bits.
  const std::vector<StoredValue> values{
      true, false, 0, -1, 63, 64, INT32_MIN, INT32_MAX, std::int64_t{INT64_MIN}, std::int64_t{INT64_MAX}, 0.0,
      1.0, 2.5, -0.1, Numbers::denorm_min(), Numbers::max(), -Numbers::infinity(), KxGePoint3d{0, 1e-300, -7},
      KxString(), KxString(L"Ø 20 \x4E2D\U0001F600"),
      KxString(std::wstring{L'\0', static_cast<wchar_t>(-1), static_cast<wchar_t>(0xD800)}),
      KxArray<std::uint8_t>(), KxArray<std::uint8_t>{0, 127, 128, 255}, KxDbLine::desc(),
      static_cast<const KxRxClass*>(nullptr), KxDbStructMark::Start, KxDbStructMark::End,
      // Ids: rows, the same again, other kinds, and none in between.
      pointer(0), pointer(1), pointer(2), pointer(3), pointer(3), pointer(2),
      StoredId{KxDbReference::SoftOwner, KxDbObjectId(3)}, pointer(0), pointer(0), pointer(4),
      pointer(UINT64_MAX), pointer(0), pointer(std::uint64_t{7} << 32),
      pointer((std::uint64_t{7} << 32) + 1)};
  PackingFiler filer;
  for (const StoredValue& value : values) std::visit(Writer{filer}, value);
  const std::string bytes = filer.take();
  PackedValues read(bytes);
  for (std::size_t i = 0; i < values.size(); ++i) {
    ASSERT_FALSE(read.isAtEnd()) << i;
    EXPECT_TRUE(read.next() == values[i]) << i;
  }
  // Nothing may be left over after the last value.
  EXPECT_TRUE(read.isAtEnd());
}

class PackedRecordTest : public DrawingTest {};

// A sign that nobody sees is no change, but comes back with the others.
TEST_F(PackedRecordTest, KnowsUnusualNumbers) {
  KxDbLine line, other;
  // -0.0 and 0.0 compare equal, so the two records do too, yet writing the record into other
  // brings the minus sign along.
  line.setEndPoint({-0.0, 1, 0});
  other.setEndPoint({0.0, 1, 0});
  EXPECT_TRUE(PackedRecord(line) == PackedRecord(other));
  PackedRecord(line).writeTo(other);
  EXPECT_TRUE(std::signbit(other.endPoint().x));
  other.setEndPoint({0, 2, 0});
  EXPECT_FALSE(PackedRecord(line) == PackedRecord(other));
  // NaN differs from itself in plain comparison, but two records of the same line must still count
  // as equal.
  line.setEndPoint({Numbers::quiet_NaN(), 1, 0});
  EXPECT_TRUE(PackedRecord(line) == PackedRecord(line));
  PackedRecord(line).writeTo(other);
  EXPECT_TRUE(std::isnan(other.endPoint().x));
}

}  // namespace
