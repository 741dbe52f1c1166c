#include <charconv>
#include <utility>

#include "host/kxdb/drawings.h"
#include "host/kxdb/file/drawing_text.h"
#include "host/kxdb/file/group_codes.h"
#include "host/kxdb/file/written_members.h"
#include "strings/characters.h"
#include "strings/format.h"
#include "strings/hex.h"

namespace {

// Characters that would break the lines, and those that have no place in an encoded text, go as numbers.
bool isPlain(wchar_t c) { return c >= L' ' && c != L'\\' && c <= 0x10FFFF && (c < 0xD800 || c > 0xDFFF); }

}  // namespace

class DrawingText::Writer {
 public:
  void line(int code, std::string_view value) {
    number(code);
    text += value;
    text += '\n';
  }
  template <typename Number>
  requires std::is_arithmetic_v<Number>
  void line(int code, Number value, auto... base) {
    number(code);
    number(value, base...);
  }
  void handle(int code, KxDbHandle handle) { line(code, handle, 16); }

  void operator()(bool value) { line(kFlag, std::string_view(value ? "1" : "0")); }
  void operator()(int value) { line(kInteger, value); }
  void operator()(std::int64_t value) { line(kLongInteger, value); }
  void operator()(double value) { line(kReal, value); }
  void operator()(const KxString& value) {
    number(int{kText});
    for (const wchar_t c : value.view()) {
      if (!isPlain(c))
        text += text::toUtf8(text::format(L"\\%08x", static_cast<std::uint32_t>(c)));
      else if (c < 0x80)
        text += static_cast<char>(c);
      else
        text += text::toUtf8({&c, 1});
    }
    text += '\n';
  }
  void operator()(const KxArray<std::uint8_t>& value) {
    line(kBytes, text::toHex({reinterpret_cast<const char*>(value.asArrayPtr()),
                              static_cast<std::size_t>(value.length())}));
  }
  void operator()(const StoredId& value) { handle(codeOf(value.kind), value.id.number()); }
  void operator()(const KxRxClass* value) { line(kClass, value ? text::toUtf8(value->name()) : ""); }
  void operator()(KxDbStructMark value) {
    line(kStruct, value == KxDbStructMark::Start ? kStructStart : kStructEnd);
  }
  void operator()(const KxGePoint3d& value) {
    line(kX, value.x);
    line(kY, value.y);
    line(kZ, value.z);
  }

  std::string text;

 private:
  template <typename Number>
  void number(Number value, auto... base) {
    char buffer[64];
    text.append(buffer, std::to_chars(buffer, buffer + sizeof buffer, value, base...).ptr);
    text += '\n';
  }
};

// Their number is to stand before them.
class DrawingText::Members : public WrittenMembers {
 public:
  Members(const HandleOf& handleOf, Writer& writer) : handleOf_(handleOf), writer_(writer) {}

  void writeClass(const KxRxClass* owner) override { put(owner); }
  void writeMark(KxDbStructMark mark) override { put(mark); }
  Kstx::ErrorStatus writeBool(bool value) override { return put(value); }
  Kstx::ErrorStatus writeInt(int value) override { return put(value); }
  Kstx::ErrorStatus writeInt64(std::int64_t value) override { return put(value); }
  Kstx::ErrorStatus writeDouble(double value) override { return put(value); }
  Kstx::ErrorStatus writePoint(const KxGePoint3d& value) override { return put(value); }
  Kstx::ErrorStatus writeString(const KxString& value) override { return put(value); }
  Kstx::ErrorStatus writeBytes(const KxArray<std::uint8_t>& value) override { return put(value); }

  std::size_t count = 0;

 private:
  Kstx::ErrorStatus put(const auto& value) {
    ++count;
    writer_(value);
    return Kstx::eOk;
  }
  void writeId(KxDbReference kind, KxDbObjectId id) override {
    put(StoredId{kind, KxDbObjectId(handleOf_(id))});
  }

  const HandleOf& handleOf_;
  Writer& writer_;
};

DrawingText::DrawingText(const StoredDrawing& drawing)
    : writer_(std::make_unique<Writer>()), members_(std::make_unique<Writer>()) {
  writer_->line(kStart, kDrawing);
  writer_->line(kInteger, kVersion);
  writer_->handle(kHandle, drawing.header);
  writer_->handle(kHandle, drawing.nextHandle);
  if (!drawing.macros.empty()) (*writer_)(KxString(drawing.macros));
}
DrawingText::~DrawingText() = default;

void DrawingText::add(KxDbHandle handle, const StoredDrawing::Object& object) {
  writer_->line(kStart, text::toUtf8(object.className));
  writer_->handle(kHandle, handle);
  writer_->line(kInteger, object.members.values.size());
  for (const StoredValue& value : object.members.values) std::visit(*writer_, value);
}

void DrawingText::add(KxDbHandle handle, const KxDbObject& object, const HandleOf& handleOf) {
  members_->text.clear();
  Members members(handleOf, *members_);
  ObjectAccess::write(object, members);
  writer_->line(kStart, text::toUtf8(object.isA()->name()));
  writer_->handle(kHandle, handle);
  writer_->line(kInteger, members.count);
  writer_->text += members_->text;
}

std::string DrawingText::finish() {
  writer_->line(kStart, kEnd);
  return sealed(std::move(writer_->text));
}

std::string toText(const StoredDrawing& drawing) {
  DrawingText text(drawing);
  for (const auto& [handle, object] : drawing.objects) text.add(handle, object);
  return text.finish();
}
