/*
 * Packs the member values of an object into a short string of bytes and reads them back one at a
 * time. A value begins with a head byte, whose low four bits say its type and whose high four bits
 * a detail; the reader takes apart in the same order what the filer put together. Ids are held
 * back while they run on, and come out when another value starts or the bytes are taken. Both
 * sides count ids from the last one, beginning at 0, so a string has to be read from its start by
 * a new reader.
 */
#include "host/kxdb/packed_values.h"

#include <bit>
#include <cstring>
#include <utility>

#include "kxdb/object.h"

namespace {

// Each value begins with a byte: its type, and above that a detail of its own.
constexpr unsigned kTypeBits = 4;
// The type is an index into StoredValue and has half a byte, so there is room for 16 alternatives.
static_assert(std::variant_size_v<StoredValue> <= 1u << kTypeBits);

// The two low bits hold the kind, which has to stay within 0 to 3. With both flags that makes 15
// at most, which still fits above the type.
constexpr unsigned kReference = 3, kIsNull = 4, kIsFollowed = 8;  // details of an id

// Steps through the alternatives of StoredValue while compiling. A type that is not among them
// runs past the end and does not compile.
template <typename Type, std::size_t type = 0>
constexpr std::size_t typeOf() {
  if constexpr (std::is_same_v<std::variant_alternative_t<type, StoredValue>, Type>)
    return type;
  else
    return typeOf<Type, type + 1>();
}
template <typename Type>
constexpr std::size_t kTypeOf = typeOf<Type>();

std::uint64_t address(const KxRxClass* record) { return reinterpret_cast<std::uintptr_t>(record); }

}  // namespace

// Ids that wait go out first, or they would land behind a value that was written after them.
// endIds calls back here, but has set its count to 0 by then, so the second call finds nothing to
// do.
void PackingFiler::start(unsigned type, unsigned detail) {
  endIds();
  bytes_ += static_cast<char>(type | detail << kTypeBits);
}

// Seven bits in each byte, the low ones first.
void PackingFiler::number(std::uint64_t value) {
  // The top bit says that more follows: 300 becomes AC 02, its low seven bits 2C with the top bit
  // set, then 2.
  for (; value > 0x7F; value >>= 7) bytes_ += static_cast<char>(value | 0x80);
  bytes_ += static_cast<char>(value);
}

// Small on both sides of 0.
void PackingFiler::difference(std::uint64_t value) {
  // The sign moves to the lowest bit: 0, -1, 1, -2 become 0, 1, 2, 3. A negative number would
  // otherwise take ten bytes.
  number(value << 1 ^ (static_cast<std::int64_t>(value) < 0 ? ~std::uint64_t{0} : 0));
}

// Without the zeros that a round number ends with.
void PackingFiler::real(double value) {
  const auto bits = std::bit_cast<std::uint64_t>(value);
  // The low bytes lie first in memory, so the zeros are skipped at the front. 1.0 is
  // 3FF0000000000000 and leaves two bytes, three with their count. 0 leaves none and is its count
  // alone.
  const auto zeros = static_cast<std::size_t>(std::countr_zero(bits)) / 8;
  bytes_ += static_cast<char>(sizeof bits - zeros);
  bytes_.append(reinterpret_cast<const char*>(&bits) + zeros, sizeof bits - zeros);
}

void PackingFiler::writeClass(const KxRxClass* owner) {
  start(kTypeOf<const KxRxClass*>);
  // A distance between two addresses, which means something only while this process runs.
  difference(address(owner) - address(KxDbObject::desc()));
}

void PackingFiler::writeMark(KxDbStructMark mark) {
  start(kTypeOf<KxDbStructMark>, mark == KxDbStructMark::Start);
}

Kstx::ErrorStatus PackingFiler::writeBool(bool value) {
  start(kTypeOf<bool>, value);
  return Kstx::eOk;
}

Kstx::ErrorStatus PackingFiler::writeInt(int value) {
  start(kTypeOf<int>);
  // Widened with its sign, so that -1 stays one byte.
  difference(static_cast<std::uint64_t>(std::int64_t{value}));
  return Kstx::eOk;
}

Kstx::ErrorStatus PackingFiler::writeInt64(std::int64_t value) {
  start(kTypeOf<std::int64_t>);
  difference(static_cast<std::uint64_t>(value));
  return Kstx::eOk;
}

Kstx::ErrorStatus PackingFiler::writeDouble(double value) {
  start(kTypeOf<double>);
  real(value);
  return Kstx::eOk;
}

Kstx::ErrorStatus PackingFiler::writePoint(const KxGePoint3d& value) {
  start(kTypeOf<KxGePoint3d>);
  for (const double part : {value.x, value.y, value.z}) real(part);
  return Kstx::eOk;
}

Kstx::ErrorStatus PackingFiler::writeString(const KxString& value) {
  start(kTypeOf<KxString>);
  number(value.view().size());
  for (const wchar_t c : value.view()) number(static_cast<std::uint32_t>(c));
  return Kstx::eOk;
}

Kstx::ErrorStatus PackingFiler::writeBytes(const KxArray<std::uint8_t>& value) {
  start(kTypeOf<KxArray<std::uint8_t>>);
  number(static_cast<std::uint64_t>(value.length()));
  bytes_.append(value.begin(), value.end());
  return Kstx::eOk;
}

void PackingFiler::writeId(KxDbReference kind, KxDbObjectId id) {
  // A run goes on when the kind is the same and the number is the next one. A null id neither
  // starts a run nor joins one.
  const bool goesOn =
      ids_ > 0 && !first_.id.isNull() && kind == first_.kind && id.number() == first_.id.number() + ids_;
  if (!goesOn) {
    // The old run has to be written before first_ is overwritten; this also sets the count back to
    // 0.
    endIds();
    first_ = {kind, id};
  }
  ++ids_;
}

// Writes the waiting run, if there is one. With 17 as the last id, the run 20, 21, 22 becomes a
// head with kIsFollowed, the difference 3 and the number 2, and 22 is the last id from then on.
void PackingFiler::endIds() {
  const std::uint64_t following = std::exchange(ids_, 0);
  if (following == 0) return;
  const auto kind = static_cast<unsigned>(first_.kind);
  // A null id leaves last_ alone, as it does in the reader; the next difference would be wrong
  // otherwise.
  if (first_.id.isNull()) return start(kTypeOf<StoredId>, kind | kIsNull);
  start(kTypeOf<StoredId>, kind | (following > 1 ? kIsFollowed : 0));
  difference(first_.id.number() - last_);
  last_ = first_.id.number() + following - 1;
  if (following > 1) number(following - 1);
}

std::string PackingFiler::take() {
  endIds();
  // The next string will be read on its own, by a reader that starts from 0.
  last_ = 0;
  return std::exchange(bytes_, {});
}

std::uint64_t PackedValues::number() {
  std::uint64_t value = 0;
  for (unsigned shift = 0;; shift += 7) {
    const auto byte = static_cast<unsigned char>(bytes_.front());
    bytes_.remove_prefix(1);
    value |= std::uint64_t{byte & 0x7Fu} << shift;
    if (byte <= 0x7F) return value;
  }
}

std::int64_t PackedValues::difference() {
  const std::uint64_t value = number();
  return static_cast<std::int64_t>(value >> 1 ^ (value & 1 ? ~std::uint64_t{0} : 0));
}

double PackedValues::real() {
  const auto size = static_cast<std::size_t>(bytes_.front());
  std::uint64_t bits = 0;
  // The bytes go to the high end, and the low ones that were left out stay 0.
  std::memcpy(reinterpret_cast<char*>(&bits) + sizeof bits - size, bytes_.data() + 1, size);
  bytes_.remove_prefix(1 + size);
  return std::bit_cast<double>(bits);
}

StoredValue PackedValues::id(unsigned detail) {
  const auto kind = static_cast<KxDbReference>(detail & kReference);
  if (detail & kIsNull) return StoredId{kind, {}};
  // The sum wraps round, so a negative difference leads back to a smaller number.
  last_ = {kind, KxDbObjectId(last_.id.number() + static_cast<std::uint64_t>(difference()))};
  if (detail & kIsFollowed) following_ = number();
  return last_;
}

StoredValue PackedValues::next() {
  // The rest of a run comes without taking any bytes, which is why isAtEnd looks at following_
  // too. Past the end this must not be called.
  if (following_ > 0) {
    --following_;
    last_.id = KxDbObjectId(last_.id.number() + 1);
    return last_;
  }
  const auto head = static_cast<unsigned char>(bytes_.front());
  const unsigned detail = head >> kTypeBits;
  bytes_.remove_prefix(1);
  switch (head & ((1u << kTypeBits) - 1)) {
    case kTypeOf<bool>:
      return detail != 0;
    case kTypeOf<int>:
      return static_cast<int>(difference());
    case kTypeOf<std::int64_t>:
      return difference();
    case kTypeOf<double>:
      return real();
    case kTypeOf<KxGePoint3d>: {
      // Read in the order in which writePoint wrote them.
      const double x = real(), y = real(), z = real();
      return KxGePoint3d{x, y, z};
    }
    case kTypeOf<KxString>: {
      std::wstring text(number(), L'\0');
      for (wchar_t& c : text) c = static_cast<wchar_t>(number());
      return KxString(text);
    }
    case kTypeOf<KxArray<std::uint8_t>>: {
      KxArray<std::uint8_t> bytes;
      for (std::uint64_t left = number(); left > 0; --left, bytes_.remove_prefix(1))
        bytes.append(static_cast<std::uint8_t>(bytes_.front()));
      return bytes;
    }
    case kTypeOf<const KxRxClass*>:
      return reinterpret_cast<const KxRxClass*>(address(KxDbObject::desc()) +
                                                static_cast<std::uint64_t>(difference()));
    case kTypeOf<KxDbStructMark>:
      return detail != 0 ? KxDbStructMark::Start : KxDbStructMark::End;
    // The filer writes ids besides the types above.
    default:
      return id(detail);
  }
}

// The same values can have different bytes: 0 is packed without any byte of its own, -0 with one.
// So unequal strings are compared value by value, while equal ones need no reading.
bool arePackedAlike(const std::string& bytes, const std::string& others) {
  if (bytes == others) return true;
  PackedValues values(bytes), otherValues(others);
  while (!values.isAtEnd() && !otherValues.isAtEnd())
    if (values.next() != otherValues.next()) return false;
  // When one ends sooner, it is merely the beginning of the other.
  return values.isAtEnd() && otherValues.isAtEnd();
}
