#include "host/kxdb/packed_values.h"

#include <bit>
#include <cstring>

#include "kxdb/object.h"

namespace {

// Each value begins with a byte: its type, and above that a detail of its own.
constexpr unsigned kTypeBits = 4;
static_assert(std::variant_size_v<StoredValue> <= 1u << kTypeBits);

constexpr unsigned kReference = 3, kIsNull = 4, kIsFollowed = 8;  // details of an id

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

class Packer {
 public:
  void add(const StoredValue& value) {
    type_ = static_cast<unsigned>(value.index());
    std::visit(*this, value);
  }

  void operator()(bool value) { start(value); }
  void operator()(int value) { (*this)(std::int64_t{value}); }
  void operator()(std::int64_t value) {
    start();
    difference(static_cast<std::uint64_t>(value));
  }
  void operator()(double value) {
    start();
    real(value);
  }
  void operator()(const KxGePoint3d& value) {
    start();
    for (const double part : {value.x, value.y, value.z}) real(part);
  }
  void operator()(const KxString& value) {
    start();
    number(value.view().size());
    for (const wchar_t c : value.view()) number(static_cast<std::uint32_t>(c));
  }
  void operator()(const KxArray<std::uint8_t>& value) {
    start();
    number(static_cast<std::uint64_t>(value.length()));
    bytes.append(value.begin(), value.end());
  }
  void operator()(const KxRxClass* value) {
    start();
    difference(address(value) - address(KxDbObject::desc()));
  }
  void operator()(KxDbStructMark value) { start(value == KxDbStructMark::Start); }
  void operator()(const StoredId& value) { ids(value, 0); }

  void ids(const StoredId& first, std::uint64_t following) {
    type_ = kTypeOf<StoredId>;
    const auto kind = static_cast<unsigned>(first.kind);
    if (first.id.isNull()) return start(kind | kIsNull);
    start(kind | (following > 0 ? kIsFollowed : 0));
    difference(first.id.number() - last_);
    last_ = first.id.number() + following;
    if (following > 0) number(following);
  }

  std::string bytes;

 private:
  void start(unsigned detail = 0) { bytes += static_cast<char>(type_ | detail << kTypeBits); }

  // Seven bits in each byte, the low ones first.
  void number(std::uint64_t value) {
    for (; value > 0x7F; value >>= 7) bytes += static_cast<char>(value | 0x80);
    bytes += static_cast<char>(value);
  }
  // Small on both sides of 0.
  void difference(std::uint64_t value) {
    number(value << 1 ^ (static_cast<std::int64_t>(value) < 0 ? ~std::uint64_t{0} : 0));
  }
  // Without the zeros that a round number ends with.
  void real(double value) {
    const auto bits = std::bit_cast<std::uint64_t>(value);
    const auto zeros = static_cast<std::size_t>(std::countr_zero(bits)) / 8;
    bytes += static_cast<char>(sizeof bits - zeros);
    bytes.append(reinterpret_cast<const char*>(&bits) + zeros, sizeof bits - zeros);
  }

  unsigned type_ = 0;
  std::uint64_t last_ = 0;  // number of an id
};

const StoredId* idAt(const std::vector<StoredValue>& values, std::size_t place) {
  return place < values.size() ? std::get_if<StoredId>(&values[place]) : nullptr;
}

}  // namespace

std::string packed(const std::vector<StoredValue>& values) {
  Packer packer;
  for (std::size_t i = 0; i < values.size(); ++i) {
    const StoredId* first = idAt(values, i);
    if (!first) {
      packer.add(values[i]);
      continue;
    }
    std::uint64_t following = 0;
    while (!first->id.isNull()) {
      const StoredId* next = idAt(values, i + 1);
      if (!next || next->kind != first->kind || next->id.number() != first->id.number() + following + 1)
        break;
      ++following, ++i;
    }
    packer.ids(*first, following);
  }
  return std::move(packer.bytes);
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
  std::memcpy(reinterpret_cast<char*>(&bits) + sizeof bits - size, bytes_.data() + 1, size);
  bytes_.remove_prefix(1 + size);
  return std::bit_cast<double>(bits);
}

StoredValue PackedValues::id(unsigned detail) {
  const auto kind = static_cast<KxDbReference>(detail & kReference);
  if (detail & kIsNull) return StoredId{kind, {}};
  last_ = {kind, KxDbObjectId(last_.id.number() + static_cast<std::uint64_t>(difference()))};
  if (detail & kIsFollowed) following_ = number();
  return last_;
}

StoredValue PackedValues::next() {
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
    default:
      return id(detail);
  }
}
