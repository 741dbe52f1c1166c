/*
 * Answers just the decimal and the thousands sign, for the user's default locale; anything else,
 * or room for fewer than two characters, gives 0.
 */
#include "win/locale.h"

#include "platform/strings/copy_text.h"
#include "platform/strings/regional_numbers.h"

int GetLocaleInfoW(DWORD locale, DWORD type, LPWSTR text, int size) {
  const text::NumberSigns& own = text::ownNumberSigns();
  const wchar_t sign = type == LOCALE_SDECIMAL    ? own.decimal
                       : type == LOCALE_STHOUSAND ? own.thousands
                                                  : L'\0';
  if (locale != LOCALE_USER_DEFAULT || !sign || size < 2) return 0;
  // The count includes the closing zero.
  return static_cast<int>(text::copyTo(text, static_cast<std::size_t>(size), std::wstring(1, sign))) + 1;
}
