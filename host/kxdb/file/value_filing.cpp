/*
 * Files a KxValue as an int that describes it, the held value, and a format and a look where it
 * has them; reading follows the same order. The int holds the index of the type in KxValue::Data,
 * so the types there must keep their order, or values filed before would be read as other ones.
 */
#include "host/kxdb/file/value_filing.h"

#include "host/kxdb/file/member_walk.h"
#include "kxcore/extras.h"

// An empty value is told by its type alone, so nothing follows the int for it.
static void writeMember(KxDbDwgFiler&, std::monostate) {}
static void readMember(KxDbDwgFiler&, std::monostate&) {}
static void writeMember(KxDbDwgFiler& filer, const KxDbImpDate& date) {
  filer.writeInt64(date.packedValue());
}
static void readMember(KxDbDwgFiler& filer, KxDbImpDate& date) {
  std::int64_t packed = 0;
  filer.readInt64(packed);
  date = KxDbImpDate::ofPackedValue(packed);
}

// The type goes before the value, with the unit in the next byte and bits for a format and a look behind the
// value.
constexpr int kHasFormat = 1 << 16, kHasLook = 1 << 17;

void writeMember(KxDbDwgFiler& filer, const KxValue& value) {
  const KxString& format = value.getFormat();
  // A value of type 2 with unit 1 and a format, but no look, gives 2 + 256 + 65536 = 65794.
  filer.writeInt(static_cast<int>(value.data().index()) | (value.unitType() & 0xFF) << 8 |
                 (format.isEmpty() ? 0 : kHasFormat) | (value.look().isEmpty() ? 0 : kHasLook));
  std::visit([&](const auto& held) { writeMember(filer, held); }, value.data());
  if (!format.isEmpty()) filer.writeString(format);
  if (!value.look().isEmpty()) filer.writeString(value.look());
}

template <std::size_t... types>
static void readValueAs(KxDbDwgFiler& filer, std::size_t type, KxValue::Data& value,
                        std::index_sequence<types...>) {
  // The fold compares each index in turn and ends at the first that fits; the comma makes the read
  // count as true whatever the filer's status is. A type beyond the last one reads nothing and
  // sets the error.
  const bool known = ((type == types && (readMember(filer, value.template emplace<types>()), true)) || ...);
  if (!known) filer.setFilerStatus(Kstx::eFilerError);
}

void readMember(KxDbDwgFiler& filer, KxValue& value) {
  int type = 0;
  filer.readInt(type);
  KxValue::Data data;
  readValueAs(filer, static_cast<std::size_t>(type & 0xFF), data,
              std::make_index_sequence<std::variant_size_v<KxValue::Data>>());
  value = KxValue(std::move(data));
  value.setUnitType(type >> 8 & 0xFF);
  KxString format;
  if (type & kHasFormat) filer.readString(format);
  value.setFormat(format);
  KxString look;
  if (type & kHasLook) filer.readString(look);
  kxdbSetLook(value, look);
}
