/*
 * Turns a record into bytes and back, and makes items that are only pictures. toBytes and
 * fromBytes go through the fields in the same order with no names or tags between them, so a field
 * added or moved in one must be in the other too. Variable parts have their length in bytes in
 * front.
 */
#include "platform/ole/item_record.h"

#include <algorithm>
#include <limits>

#include "platform/machine/metafiles.h"
#include "platform/strings/utf16_bytes.h"

namespace {

// Opens each record; fromBytes refuses bytes that start otherwise.
constexpr DWORD kVersion = 0x314F4C45;

void putBytes(RecordWriter& writer, std::span<const BYTE> bytes) {
  writer.put(static_cast<DWORD>(bytes.size()));
  writer.bytes.insert(writer.bytes.end(), bytes.begin(), bytes.end());
}

void putText(RecordWriter& writer, const std::wstring& text) {
  const std::u16string units = text::toUtf16(text);
  // The length counts bytes, not units: a text of 3 units is stored as 6 and then 6 bytes.
  putBytes(writer, {reinterpret_cast<const BYTE*>(units.data()), units.size() * 2});
}

void putSize(RecordWriter& writer, const std::optional<SIZE>& size) {
  // A size that isn't there still takes its place as zeros, so the flag byte and the SIZE fill 9
  // bytes either way.
  writer.put(static_cast<BYTE>(size.has_value()), size.value_or(SIZE()));
}

// Takes one value after another; what isn't there makes the whole damaged.
class Parts {
 public:
  explicit Parts(std::span<const BYTE> bytes) : reader_(bytes) {}

  template <typename Value>
  Value take() {
    // Once a part is missing, isWhole stays false and place_ stands still, so the caller can take
    // all fields and test once at the end.
    isWhole = isWhole && reader_.has(place_, 1, sizeof(Value));
    const auto value = reader_.at<Value>(place_);
    if (isWhole) place_ += sizeof(Value);
    return value;
  }
  std::vector<BYTE> takeBytes() {
    const std::size_t size = take<DWORD>();
    isWhole = isWhole && reader_.has(place_, size, 1);
    const auto bytes = isWhole ? reader_.part(place_, size) : std::span<const BYTE>();
    place_ += bytes.size();
    return {bytes.begin(), bytes.end()};
  }
  std::wstring takeText() {
    const std::vector<BYTE> bytes = takeBytes();
    return text::fromUtf16Bytes({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
  }
  std::optional<SIZE> takeSize() {
    const bool isThere = take<BYTE>() != 0;
    const SIZE size = take<SIZE>();
    return isThere ? std::optional(size) : std::nullopt;
  }

  bool isWhole = true;

 private:
  RecordReader reader_;
  std::size_t place_ = 0;
};

}  // namespace

std::vector<BYTE> OleItemRecord::toBytes() const {
  RecordWriter writer;
  writer.put(kVersion, static_cast<DWORD>(type), aspect, updateOptions);
  putSize(writer, extent);
  putSize(writer, cachedExtent);
  putText(writer, className);
  putText(writer, source);
  putBytes(writer, contents);
  putBytes(writer, picture);
  return std::move(writer.bytes);
}

std::optional<OleItemRecord> OleItemRecord::fromBytes(std::span<const BYTE> bytes) {
  Parts parts(bytes);
  OleItemRecord record;
  const auto version = parts.take<DWORD>(), type = parts.take<DWORD>();
  record.aspect = parts.take<DWORD>();
  record.updateOptions = parts.take<DWORD>();
  record.extent = parts.takeSize();
  record.cachedExtent = parts.takeSize();
  record.className = parts.takeText();
  record.source = parts.takeText();
  record.contents = parts.takeBytes();
  record.picture = parts.takeBytes();
  // The type is checked as a number before it becomes an OLE_OBJTYPE. OT_UNKNOWN is refused too.
  if (!parts.isWhole || version != kVersion || type < OT_LINK || type > OT_STATIC) return std::nullopt;
  record.type = static_cast<OLE_OBJTYPE>(type);
  return record;
}

std::optional<OleItemRecord> makeStaticItem(std::vector<BYTE> bytes, std::optional<SIZE> size) {
  const OwnedPicture picture(makePicture(std::move(bytes)));
  if (!picture) return std::nullopt;
  const RECT frame = EnhMetaFileFrame(picture.get());
  const auto side = [](std::int64_t start, std::int64_t end) {
    // Worked out in 64 bits, as the sides can lie further apart than a LONG holds: -2,000,000,000
    // to 2,000,000,000 gives 2,147,483,647. Reversed sides give 0.
    return static_cast<LONG>(std::clamp<std::int64_t>(end - start, 0, std::numeric_limits<LONG>::max()));
  };
  if (!size) size = SIZE{side(frame.left, frame.right), side(frame.top, frame.bottom)};
  OleItemRecord record;
  record.type = OT_STATIC;
  record.picture = picture->bytes;
  record.extent = record.cachedExtent = size;
  return record;
}
