#include "win/locale.h"

#include "platform/strings/copy_text.h"
#include "platform/strings/regional_numbers.h"

int GetLocaleInfoW(DWORD locale, DWORD type, LPWSTR text, int size) {
  if (locale != LOCALE_USER_DEFAULT || type != LOCALE_SDECIMAL || size < 2) return 0;
  return static_cast<int>(text::copyTo(text, static_cast<std::size_t>(size),
                                       std::wstring(1, text::ownNumberSigns().decimal))) +
         1;
}
