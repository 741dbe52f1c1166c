#include "host/kxdb/file/drawing_text.h"

#include <algorithm>
#include <charconv>
#include <cstdint>
#include <optional>

#include "host/kxdb/file/group_codes.h"
#include "host/kxdb/file/version_1.h"
#include "strings/characters.h"
#include "strings/hex.h"

namespace {

template <typename Number>
std::optional<Number> parse(std::string_view text, auto... base) {
  Number number{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number, base...);
  return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

std::string_view takeLine(std::string_view& text) {
  const std::string_view line = text.substr(0, text.find('\n'));
  text.remove_prefix(std::min(text.size(), line.size() + 1));
  return line;
}

// Two of the three signs will do: the start, a known class and the handle after it.
bool startsObject(std::string_view text) {
  const bool isStart = takeLine(text) == "0";
  const std::string_view className = takeLine(text);
  const bool isHandle = takeLine(text) == "5";
  if ((!isStart && !isHandle) || parse<int>(className)) return false;
  return (isStart && isHandle) || className == kEnd || kxrxFindKxRxClass(text::fromUtf8(className).c_str());
}

// Reads pairs of lines. What doesn't fit makes it answer nothing, and bad from then on.
class Reader {
 public:
  // Of a damaged text, it goes on over values that can't be read.
  explicit Reader(std::string_view text, bool isDamaged = false) : text_(text), isDamaged_(isDamaged) {}

  bool isBad() const { return bad_; }
  std::string_view rest() const { return text_; }
  // Which members of the last object these were.
  const std::vector<std::size_t>& unread() const { return unread_; }

  // Stays in front of another code.
  std::string_view take(int code) {
    const std::string_view before = text_;
    if (parse<int>(line()) != code) {
      bad_ = true;
      text_ = before;
    }
    return line();
  }
  std::string_view takeAny() {
    line();
    return line();
  }
  template <typename Number>
  Number number(int code, auto... base) {
    return checked(parse<Number>(take(code), base...));
  }
  KxDbHandle handle(int code) { return number<KxDbHandle>(code, 16); }
  // Empty when something else follows.
  std::wstring optionalText() {
    return text_.starts_with("1\n") ? std::wstring(string().view()) : std::wstring();
  }

  // Its members follow their number, but in version 1 they just went on to the next start.
  void object(std::string_view className, StoredDrawing::Object& object) {
    object.className = text::fromUtf8(className);
    std::vector<StoredValue>& values = object.members.values;
    values.clear();
    const auto addValue = [&] {
      isUnread_ = false;
      values.push_back(value());
      if (isUnread_) unread_.push_back(values.size() - 1);
    };
    if (text_.starts_with("90\n")) {
      constexpr int kUsual = 256;  // a damaged number mustn't take all memory
      int left = number<int>(kInteger);
      values.reserve(static_cast<std::size_t>(std::clamp(left, 0, kUsual)));
      for (; left > 0 && !bad_; --left) addValue();
    } else {
      while (!bad_ && !isAtBoundary()) addValue();
      bad_ = bad_ || !markVersion1(record(className), values);
    }
    if (!isAtBoundary()) bad_ = true;
  }

  StoredValue value() {
    const auto code = parse<int>(text_.substr(0, text_.find('\n')));
    switch (code.value_or(kStart)) {
      case kFlag:
        return number<int>(kFlag) != 0;
      case kInteger:
        return number<int>(kInteger);
      case kLongInteger:
        return number<std::int64_t>(kLongInteger);
      case kBytes:
        return bytes(take(kBytes));
      case kReal:
        return number<double>(kReal);
      case kText:
        return string();
      case kX: {
        const double x = number<double>(kX), y = number<double>(kY), z = number<double>(kZ);
        return KxGePoint3d{x, y, z};
      }
      case kClass:
        return record(take(kClass));
      case kStruct:
        return structMark(take(kStruct));
      case kSoftOwner:
        return id(KxDbReference::SoftOwner);
      case kHardOwner:
        return id(KxDbReference::HardOwner);
      case kHardPointer:
        return id(KxDbReference::HardPointer);
      case kSoftPointer:
        return id(KxDbReference::SoftPointer);
      default:
        bad_ = true;
        return false;
    }
  }

 private:
  bool isAtBoundary() const { return text_.empty() || text_.starts_with("0\n") || startsObject(text_); }

  // None for a class of a later program.
  const KxRxClass* record(std::string_view className) {
    const auto [known, isNew] = records_.try_emplace(className);
    if (isNew) known->second = kxrxFindKxRxClass(text::fromUtf8(className).c_str());
    return known->second;
  }

  KxDbStructMark structMark(std::string_view mark) {
    if (mark != kStructStart && mark != kStructEnd) bad_ = true;
    return mark == kStructStart ? KxDbStructMark::Start : KxDbStructMark::End;
  }

  std::string_view line() {
    if (text_.find('\n') == std::string_view::npos) bad_ = true;
    return bad_ ? std::string_view() : takeLine(text_);
  }

  template <typename Value>
  Value checked(std::optional<Value> value) {
    if (!value) (isDamaged_ ? isUnread_ : bad_) = true;
    return value.value_or(Value{});
  }

  StoredId id(KxDbReference kind) { return {kind, KxDbObjectId(handle(codeOf(kind)))}; }

  KxArray<std::uint8_t> bytes(std::string_view digits) {
    KxArray<std::uint8_t> result;
    for (const char byte : checked(text::fromHex(digits))) result.append(static_cast<std::uint8_t>(byte));
    return result;
  }

  KxString string() {
    constexpr std::size_t kDigits = 8;
    constexpr std::uint32_t kUnreadLetter = 0xFFFD;
    const std::string_view stored = take(kText);
    std::wstring result;
    for (std::size_t from = 0; from < stored.size();) {
      const std::size_t escape = std::min(stored.find('\\', from), stored.size());
      result += text::fromUtf8(stored.substr(from, escape - from));
      if (escape == stored.size()) break;
      const auto letter = parse<std::uint32_t>(stored.substr(escape + 1, kDigits), 16);
      if (!letter && !isDamaged_) bad_ = true;
      result += static_cast<wchar_t>(letter.value_or(kUnreadLetter));
      from = std::min(escape + 1 + (letter ? kDigits : 0), stored.size());
    }
    return result;
  }

  std::string_view text_;
  std::map<std::string_view, const KxRxClass*> records_;
  bool bad_ = false;

  const bool isDamaged_;
  bool isUnread_ = false;  // the value that was read last
  std::vector<std::size_t> unread_;
};

}  // namespace

Kstx::ErrorStatus fromText(std::string_view text, StoredDrawing& drawing) {
  return fromText(text, drawing, [&](KxDbHandle handle, StoredDrawing::Object& object) {
    const std::size_t before = drawing.objects.size();
    drawing.objects.try_emplace(drawing.objects.end(), handle, std::move(object));
    return drawing.objects.size() > before;
  });
}

Kstx::ErrorStatus fromText(std::string_view text, StoredDrawing& drawing, const TakeObject& take) {
  Reader reader(text);
  if (reader.take(kStart) != kDrawing) return Kstx::eBadDwgFile;
  if (reader.number<int>(kInteger) > kVersion) return Kstx::eFileVersion;

  if (!isSealed(text)) return Kstx::eBadDwgFile;

  drawing.header = reader.handle(kHandle);
  drawing.nextHandle = reader.handle(kHandle);
  drawing.macros = reader.optionalText();
  if (drawing.nextHandle > StoredDrawing::kHandles) return Kstx::eBadDwgFile;
  StoredDrawing::Object object;
  while (!reader.isBad()) {
    const std::string_view className = reader.take(kStart);
    if (className == kEnd) break;
    const KxDbHandle handle = reader.handle(kHandle);
    if (handle == 0 || handle >= drawing.nextHandle) return Kstx::eBadDwgFile;
    reader.object(className, object);
    if (reader.isBad() || !take(handle, object)) return Kstx::eBadDwgFile;
  }
  return reader.isBad() ? Kstx::eBadDwgFile : Kstx::eOk;
}

std::wstring remainingMacros(std::string_view text) {
  const std::size_t at = text.find("\n1\nKSTX macros ");
  return at == std::string_view::npos ? std::wstring() : Reader(text.substr(at + 1)).optionalText();
}

std::vector<std::string_view> remainingParts(std::string_view text) {
  std::vector<std::string_view> parts;
  for (std::string_view rest = text; !rest.empty(); takeLine(rest)) {
    if (!startsObject(rest)) continue;
    if (!parts.empty()) parts.back().remove_suffix(rest.size());
    parts.push_back(rest);
  }
  std::erase_if(parts, [](std::string_view part) {
    takeLine(part);
    return takeLine(part) == kEnd;
  });
  return parts;
}

RemainingObject remainingObject(std::string_view part) {
  Reader reader(part, true);
  RemainingObject remaining;
  const std::string_view className = reader.takeAny(), handle = reader.takeAny();
  remaining.handle = parse<KxDbHandle>(handle, 16).value_or(0);
  reader.object(className, remaining.object);
  remaining.isWhole = !reader.isBad();
  remaining.unread = reader.unread();
  remaining.end = part.size() - reader.rest().size();
  std::vector<StoredValue>& values = remaining.object.members.values;
  if (!remaining.isWhole && !values.empty()) values.pop_back();
  return remaining;
}
