/*
 * Decodes bytes in the machine's ANSI code page with an ICU converter, one code point at a time.
 */
#include <unicode/ucnv.h>

#include <memory>

#include "platform/machine/machine.h"
#include "text/characters.h"

std::wstring text::fromAnsi(std::string_view bytes) {
  UErrorCode status = U_ZERO_ERROR;
  // If the page cannot be opened, status keeps the loop from running and the result is empty.
  const std::unique_ptr<UConverter, void (*)(UConverter*)> converter(
      ucnv_open(Machine::current().ansiCodePage.c_str(), &status), ucnv_close);
  std::wstring result;
  const char* at = bytes.data();
  while (U_SUCCESS(status) && at < bytes.data() + bytes.size())
    result +=
        static_cast<wchar_t>(ucnv_getNextUChar(converter.get(), &at, bytes.data() + bytes.size(), &status));
  return result;
}
