/*
 * Converts between wide text and the bytes of a code page with ICU. The ANSI pair uses the code
 * page of the current machine. toAnsi writes "?" for what the page lacks, while toCodePage then
 * gives no result at all. Errors travel in a UErrorCode from step to step.
 */
#include <unicode/ucnv.h>
#include <unicode/unistr.h>

#include <memory>
#include <string_view>

#include "platform/machine/machine.h"
#include "platform/strings/code_page.h"
#include "strings/characters.h"

namespace {

using Converter = std::unique_ptr<UConverter, void (*)(UConverter*)>;

Converter openConverter(const char* codePage, UErrorCode& status) {
  return {ucnv_open(codePage, &status), ucnv_close};
}

const char* ansiCodePage() { return Machine::current().ansiCodePage.c_str(); }

// status brings along a failure of the steps before; extract then does nothing, and the answer is
// nullopt. A result of more than four bytes for each wide character ends the same way.
std::optional<std::string> converted(std::wstring_view text, const Converter& converter, UErrorCode status) {
  const icu::UnicodeString units = icu::UnicodeString::fromUTF8(text::toUtf8(text));
  std::string bytes(text.size() * 4, '\0');
  const std::int32_t size =
      units.extract(bytes.data(), static_cast<std::int32_t>(bytes.size()), converter.get(), status);
  if (U_FAILURE(status)) return std::nullopt;
  bytes.resize(static_cast<std::size_t>(size));
  return bytes;
}

}  // namespace

std::string text::toAnsi(std::wstring_view text) {
  UErrorCode status = U_ZERO_ERROR;
  const Converter converter = openConverter(ansiCodePage(), status);
  if (U_SUCCESS(status)) ucnv_setSubstChars(converter.get(), "?", 1, &status);
  // An unknown code page gives an empty text.
  return converted(text, converter, status).value_or("");
}

std::wstring text::fromAnsi(std::string_view bytes) { return fromCodePage(bytes, ansiCodePage()); }

std::optional<std::string> text::toCodePage(std::wstring_view text, const char* codePage) {
  UErrorCode status = U_ZERO_ERROR;
  const Converter converter = openConverter(codePage, status);
  // By default ICU writes a substitute for what it can't convert; this makes it a failure instead.
  if (U_SUCCESS(status))
    ucnv_setFromUCallBack(converter.get(), UCNV_FROM_U_CALLBACK_STOP, nullptr, nullptr, nullptr, &status);
  return converted(text, converter, status);
}

std::wstring text::fromCodePage(std::string_view bytes, const char* codePage) {
  UErrorCode status = U_ZERO_ERROR;
  const Converter converter = openConverter(codePage, status);
  // A byte that begins no character there is the euro of the older part.
  const bool hasShortEuro = std::string_view(codePage) == "GB18030";
  std::wstring result;
  const char* at = bytes.data();
  const char* const end = at + bytes.size();
  while (U_SUCCESS(status) && at < end) {
    // Here a character begins, so an 0x80 that is the second byte of one, as in 81 80, isn't taken
    // for the euro.
    if (hasShortEuro && *at == '\x80') {
      result += L'\u20AC';
      ++at;
      continue;
    }
    const UChar32 character = ucnv_getNextUChar(converter.get(), &at, end, &status);
    // A character that is cut off at the end sets a failure, which adds one U+FFFD and ends the
    // loop. With an unknown code page the loop never starts, and the text is empty.
    result += U_SUCCESS(status) ? static_cast<wchar_t>(character) : L'\uFFFD';
  }
  return result;
}
