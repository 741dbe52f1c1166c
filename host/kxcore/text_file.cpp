#include "kxcore/text_file.h"

#include <bit>

#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "strings/utf16.h"

namespace {

std::wstring fromUnits(std::string_view bytes, std::endian order) {
  std::u16string units;
  for (; bytes.size() > 1; bytes.remove_prefix(2)) {
    const auto first = static_cast<unsigned char>(bytes[0]), second = static_cast<unsigned char>(bytes[1]);
    units += static_cast<char16_t>(order == std::endian::little ? first | second << 8 : first << 8 | second);
  }
  return text::fromUtf16(units);
}

std::wstring decode(std::string_view bytes) {
  constexpr std::string_view kLittle = "\xFF\xFE", kBig = "\xFE\xFF", kUtf8 = "\xEF\xBB\xBF";
  if (bytes.starts_with(kLittle)) return fromUnits(bytes.substr(kLittle.size()), std::endian::little);
  if (bytes.starts_with(kBig)) return fromUnits(bytes.substr(kBig.size()), std::endian::big);
  if (bytes.starts_with(kUtf8)) return text::fromUtf8(bytes.substr(kUtf8.size()));
  const std::wstring text = text::fromUtf8(bytes);
  return text::toUtf8(text) == bytes ? text : text::fromAnsi(bytes);
}

}  // namespace

bool kxutReadText(const wchar_t* path, KxString& text) {
  std::string bytes;
  if (Machine::current().files.read(path, bytes) != FileStatus::Ok) return false;
  text = decode(bytes);
  return true;
}
