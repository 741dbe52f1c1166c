#include <unicode/ucnv.h>
#include <unicode/unistr.h>

#include <memory>

#include "platform/machine/machine.h"
#include "strings/characters.h"

namespace {

using Converter = std::unique_ptr<UConverter, void (*)(UConverter*)>;

Converter openConverter(UErrorCode& status) {
  return {ucnv_open(Machine::current().ansiCodePage.c_str(), &status), ucnv_close};
}

}  // namespace

std::string text::toAnsi(std::wstring_view text) {
  UErrorCode status = U_ZERO_ERROR;
  const Converter converter = openConverter(status);
  if (U_SUCCESS(status)) ucnv_setSubstChars(converter.get(), "?", 1, &status);
  const icu::UnicodeString units = icu::UnicodeString::fromUTF8(toUtf8(text));
  std::string bytes(text.size() * 4, '\0');
  const std::int32_t size =
      units.extract(bytes.data(), static_cast<std::int32_t>(bytes.size()), converter.get(), status);
  bytes.resize(U_SUCCESS(status) ? static_cast<std::size_t>(size) : 0);
  return bytes;
}

std::wstring text::fromAnsi(std::string_view bytes) {
  UErrorCode status = U_ZERO_ERROR;
  const Converter converter = openConverter(status);
  std::wstring result;
  const char* at = bytes.data();
  while (U_SUCCESS(status) && at < bytes.data() + bytes.size())
    result +=
        static_cast<wchar_t>(ucnv_getNextUChar(converter.get(), &at, bytes.data() + bytes.size(), &status));
  return result;
}
